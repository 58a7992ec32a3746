#pragma once
#include "core/singletons/singleton_component.h"
#include "economy/boosters/booster.h"

// The only way to read or change boosters.
class BoostersInventory : public SingletonComponent<BoostersInventory> {
 public:
  REFLECT(BoostersInventory)
  bool IsBoostersAvailable() const { return false; }
  bool IsAnyBoosterFree() const { return false; }
  BoosterState GetBoosterState(BoosterType) const { return BoosterState::Locked; }
  bool TryUseBooster(BoosterType, bool /*isReportNeeded*/) { return false; }
  void LoseBoosters() {}  // the active ones, after a match
  void TrackBoosterUnlockProgress(BoosterType, int /*value*/) {}
};
