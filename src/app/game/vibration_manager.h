/*
 * Defines the kinds of haptics and the singleton component that takes requests for them.
 */
#pragma once
#include "core/singletons/singleton_component.h"
#include "engine/reflect/enum.h"

// None is 7, not 0, so a zeroed value means Selection.
ENUM(HapticType, Selection = 0, Success = 1, Warning = 2, Failure = 3, LightImpact = 4, MediumImpact = 5,
     HeavyImpact = 6, None = 7)

// Haptics while the player wants them.
class VibrationManager : public SingletonComponent<VibrationManager> {
 public:
  REFLECT(VibrationManager)
  void PlayVibration(HapticType) {}
};
