/*
 * Lets the dash start only on a full charge, empties it then and refills it over
 * abilityFillingDuration seconds, never past 1.
 */
#include "gameplay/flight/flyer/flying_character_ability.h"

template struct Registered<FlyingCharacterRizadoZivevAbility>;

void FlyingCharacterRizadoZivevAbility::StartAbility() {
  if (!IsAbilityAvailable()) return;
  currentAbilityPart_ = 0;
  isAbilityActive_ = true;
}
void FlyingCharacterRizadoZivevAbility::UpdateAbility(float deltaTime) {
  currentAbilityPart_ = std::min(1.f, currentAbilityPart_ + deltaTime / abilityFillingDuration);
}
