/*
 * Turns a kind of haptic feedback into a strength and a duration for the rumble motor.
 */
#include "economy/record/vibration_manager.h"

#include "engine/platform/rumble.h"

template struct Registered<VibrationManager>;

bool VibrationManager::IsSupported() const { return Rumble::IsAvailable(); }
void VibrationManager::PlayVibration(HapticType type) {
  struct Pattern {
    float strength, seconds;
  };
  static const std::map<HapticType, Pattern> kPatterns = {
      {HapticType::Selection, {0.15f, 0.03f}},   {HapticType::Success, {0.4f, 0.2f}},
      {HapticType::Warning, {0.5f, 0.25f}},      {HapticType::Failure, {0.7f, 0.3f}},
      {HapticType::LightImpact, {0.25f, 0.08f}}, {HapticType::MediumImpact, {0.5f, 0.12f}},
      {HapticType::HeavyImpact, {1, 0.2f}}};
  // HapticType::None has no pattern and so plays nothing. The player's setting is asked at each
  // call, so a change counts from the next vibration on.
  const auto pattern = kPatterns.find(type);
  if (pattern != kPatterns.end() && IsEnabledVibration())
    Rumble::Play(pattern->second.strength, pattern->second.seconds);
}
