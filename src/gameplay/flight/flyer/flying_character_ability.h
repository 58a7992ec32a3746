/*
 * Holds the contract of a tap ability and its dash: a charge that grows with UpdateAbility, and an
 * active flag that StartAbility raises and StopAbility lowers. The charge and the flag are
 * separate, so charging goes on while a dash is active.
 */
#pragma once
#include "engine/math/vec2.h"
#include "engine/scene/component.h"
#include "gameplay/flight/flyer/flying_character_types.h"

// What a tap in flight does. It charges by itself and is spent when it starts.
class IFlyingCharacterAbility {
 public:
  virtual ~IFlyingCharacterAbility() = default;
  virtual bool IsAbilityActive() const = 0;
  virtual FlyingCharacterAbilityType AbilityType() const = 0;
  virtual float CurrentAbilityPart() const = 0;  // of the charge, 0 to 1
  virtual void StartAbility() = 0;
  virtual void StopAbility() = 0;
  virtual void UpdateAbility(float deltaTime) = 0;
};

// The dash.
class FlyingCharacterRizadoZivevAbility : public Component, public IFlyingCharacterAbility {
 public:
  REFLECT(FlyingCharacterRizadoZivevAbility, abilityType, abilityFillingDuration, xAbilityAcceleration,
          yAbilityAcceleration)
  bool IsAbilityActive() const override { return isAbilityActive_; }
  FlyingCharacterAbilityType AbilityType() const override { return abilityType; }
  float CurrentAbilityPart() const override { return currentAbilityPart_; }
  // Starting too early changes nothing: StartAbility returns unless this holds.
  bool IsAbilityAvailable() const { return currentAbilityPart_ >= 1; }
  void StartAbility() override;
  void StopAbility() override { isAbilityActive_ = false; }
  void UpdateAbility(float deltaTime) override;

  Vec2 Acceleration() const { return {xAbilityAcceleration, yAbilityAcceleration}; }

 private:
  FlyingCharacterAbilityType abilityType = FlyingCharacterAbilityType::RizadoZivevAbility;
  // With 3, an update of 0.3 seconds adds a tenth of the charge.
  float abilityFillingDuration = 3;  // seconds from empty to full
  float xAbilityAcceleration = 0, yAbilityAcceleration = 0;
  // Full from the beginning, so the first dash needs no wait.
  float currentAbilityPart_ = 1;
  bool isAbilityActive_ = false;
};
