/*
 * Adds what sets the kinds apart from the common booster: Bomb vibrates and measures a single
 * flight, Magnet sounds at the start, and Spring lasts for several landings.
 */
#include "economy/boosters/booster_kinds.h"

#include "core/util/localization_manager.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/vibration_manager.h"

bool Bomb::TryUse() {
  if (!Booster::TryUse()) return false;
  VibrationManager::Instance()->PlayVibration(HapticType::HeavyImpact);
  return true;
}
void Bomb::ReactOnDistanceChange(float distance) {
  // The distance replaces the progress instead of adding to it; 4999.9 is cut to 4999, still short
  // of 5000.
  if (BoostersInventory::Instance()->IsBoostersAvailable() && State() == BoosterState::Locked)
    SetUnlockCurrentValue(static_cast<int>(distance));
}
std::string Bomb::GetLocalizedRequirement() const {
  // Outside a flight the whole distance is named, as flights do not add up.
  return IsLevelFlying() ? Booster::GetLocalizedRequirement() : GetRequirementFor(UnlockRequirementRemoteValue);
}

void Magnet::BeginUse() {
  PlayUsageSound();
  Booster::BeginUse();
}

void Spring::Activate() {
  usagesLeft_ = BoostersSpringUsages;
  Booster::Activate();
}
bool Spring::TryUse() {
  if (State() != BoosterState::Active) return false;
  PlayUsageSound();
  // With 3 landings, the third brings this to 0 and spends the booster; Booster::TryUse would
  // spend it on the first.
  if (--usagesLeft_ <= 0) Spend();
  return true;
}
std::string Spring::GetLocalizedDescription() const {
  return LocalizationManager::GetTextWithNumber(GetSettings().LocalizationKeys.Description, BoostersSpringUsages);
}
