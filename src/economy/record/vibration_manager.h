#pragma once
#include "economy/record/statistics_manager.h"

ENUM(HapticType, Selection = 0, Success = 1, Warning = 2, Failure = 3, LightImpact = 4, MediumImpact = 5,
     HeavyImpact = 6, None = 7)

// Shakes the game controller while the player wants it.
class VibrationManager : public SingletonComponent<VibrationManager> {
 public:
  REFLECT(VibrationManager)
  bool IsEnabledVibration() const { return StatisticsManager::Instance()->IsVibrationAvailable; }
  void SetEnabledVibration(bool isEnabled) { StatisticsManager::Instance()->IsVibrationAvailable = isEnabled; }
  bool IsSupported() const;  // now: controllers come and go
  void PlayVibration(HapticType type);
};
