/*
 * Moves a lying penguin along with the scenery, shows it while it is near the view, and lets the
 * flyer kick it. A hit adds to the flyer's speed before the usual bounce, then plays the kick that
 * belongs to the pose and switches the hit collider off.
 */
#include "gameplay/flight/collidables/dead_character.h"

#include "core/util/collections.h"
#include "gameplay/flight/flyer/flying_character.h"

template struct Registered<DeadCharacter>;

void DeadCharacter::Init(Vec2 initRelativeSpeed, float xPosition) {
  relativeSpeed_ = initRelativeSpeed;
  GetNode().SetWorldPosition({xPosition, 0});
  GetNode().SetActive(true);
}

void DeadCharacter::UpdateDeadCharacter(Vec2 characterOffset, float leftCameraXPosition, float rightCameraXPosition) {
  GetNode().SetWorldPosition(GetNode().WorldPosition() + characterOffset * relativeSpeed_);
  const float x = GetNode().WorldPosition().x;
  // The offsets widen the view: with a camera from 0 to 1000 and offsets of 200 the node is active
  // for x from -200 to 1200. The position is updated even while it is inactive, so it can come
  // back.
  GetNode().SetActive(leftCameraXPosition <= x + rightBorderXOffset && rightCameraXPosition >= x - leftBorderXOffset);
}

Bounce DeadCharacter::RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) {
  // The push follows the vertical direction, so a falling flyer falls faster and the base turns
  // that into a stronger bounce: (-300, -100) with a push of (50, 20) becomes (-350, -120).
  const float up = currentVelocity.y > 0 ? speedIncreasingVector.y : -speedIncreasingVector.y;
  return CollidableObject::RecalculateFlyingVelocity(currentVelocity + Vec2{-speedIncreasingVector.x, up},
                                                     additionalVelocity);
}

void DeadCharacter::CollidePostBegin(const CustomCollision2D& currentCollision) {
  const auto* flyer = FlyerOf(currentCollision);
  if (!flyer) return;
  OnDeadFlyingCharacterRemoved.Raise(*this);
  const bool isRolling = flyer->CurrentFlyingCharacterState() == FlyingCharacterState::Rolling;
  if (!isRolling) CollidableObject::CollidePostBegin(currentCollision);

  const Clip* current = bodyAnimation->Player().Current();
  // The kick is looked up by the idle clip now playing. Without a match the body keeps its clip,
  // but the rest of the hit still happens.
  const auto kick = std::ranges::find(animations, current ? current->name : "", &DeadFlyingAnimations::idleAnimation);
  if (kick != animations.end()) {
    bodyAnimation->Play(kick->kickAnimation, false);
    bodyAnimation->Queue(kick->idleAnimation, true);
  }
  if (const std::string effect = RandomObject(deathCharacterCollisionEffects); !effect.empty())
    ParticleSystemManager::Instance()->PlaySystemOnce(effect, &GetNode());
  currentCollision.collider->SetEnabled(false);
  if (isRolling) bodyAnimation->GetNode().SetActive(false);  // it is part of the snowball now
}
