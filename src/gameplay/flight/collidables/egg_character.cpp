/*
 * Throws an egg up or down and sideways from where its node stands, steps it under gravity until
 * it reaches height 0, and then leaves it there. Init has to run first, since UpdateEggCharacter
 * does nothing until it has set the egg moving. The opening clip gives way to a random looping
 * idle when it completes.
 */
#include "gameplay/flight/collidables/egg_character.h"

#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/collections.h"

template struct Registered<EggCharacter>;

void EggCharacter::OnEnable() {
  Listen(eggAnimation->Player().completed, [this](const Clip& clip) {
    if (clip.name == currentInitAnimationName_) eggAnimation->Play(RandomObject(idleAnimationsNames), true);
  });
}

void EggCharacter::Init(bool isFlipped) {
  currentInitAnimationName_ = RandomObject(initAnimationsNames);
  eggAnimation->Play(currentInitAnimationName_, false);
  const float height = GetNode().WorldPosition().y;
  flyingVelocity_ = {defaultXSpeed, -(height / TIME_BEFORE_LANDING + gravityAcceleration * TIME_BEFORE_LANDING)};
  if (isFlipped) flyingVelocity_.x *= -1;
  eggAnimation->isMirrored = isFlipped;
  isNeedMoving_ = true;
}

void EggCharacter::UpdateEggCharacter(float deltaTime) {
  if (!isNeedMoving_) return;
  Vec2 position = GetNode().WorldPosition() + flyingVelocity_ * deltaTime;
  // The half step uses the old velocity, so it has to come before the velocity changes. For 0.1 s
  // at -3000 the height loses 15 and the velocity 300.
  position.y += gravityAcceleration * deltaTime * deltaTime / 2;
  flyingVelocity_.y += gravityAcceleration * deltaTime;
  isNeedMoving_ = position.y > 0;
  if (!isNeedMoving_) position.y = 0;
  GetNode().SetWorldPosition(position);
  // Played after the node was put on the road, so the effect starts there; the check at the top
  // keeps it from playing again.
  if (!isNeedMoving_)
    ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::FLYING_CHARACTER_COLLISION, &GetNode());
}
