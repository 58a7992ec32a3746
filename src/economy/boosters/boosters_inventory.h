#pragma once
#include "core/singletons/singleton_component.h"
#include "economy/boosters/booster.h"
#include "engine/render/texture.h"

// The only way to read or change boosters.
class BoostersInventory : public SingletonComponent<BoostersInventory> {
 public:
  REFLECT(BoostersInventory)
  bool IsBoostersAvailable() const { return false; }
  bool IsAnyBoosterFree() const { return false; }
  bool IsAnyBoosterUnlocked() const { return false; }
  std::optional<BoosterType> GetRandomUnlockedBooster() const { return {}; }
  std::string GetBoosterLocalizedName(BoosterType) const { return ""; }
  Asset<Texture> GetBoosterIconSprite(BoosterType) const { return {}; }
  void AddBooster(BoosterType) {}
  void ReportBoosterAction(BoosterType, BoosterAction, const std::string& /*placement*/) {}  // to analytics
  BoosterState GetBoosterState(BoosterType) const { return BoosterState::Locked; }
  bool TryUseBooster(BoosterType, bool /*isReportNeeded*/) { return false; }
  void LoseBoosters() {}  // the active ones, after a match
  void TrackBoosterUnlockProgress(BoosterType, int /*value*/) {}
};
