/*
 * Holds the default answer to a hit: shake, vibration and booster progress before the bounce, then
 * the new velocity, then the sound. The bounce works on the "current" copies of the configured
 * values, which subclasses may replace, and on RecalculateMagnitude when no curve is in force.
 * Effects started through PlayEffect are remembered until PreRemove hands them back to their pool.
 */
#include "gameplay/flight/collidables/collidable_object.h"

#include "core/audio/audio_manager.h"
#include "core/pools/object_pool.h"
#include "economy/boosters/boosters_inventory.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/flight/match.h"

CustomCollision2D::CustomCollision2D(Collider& hit, Collider& affected, bool isFiery)
    : collider(&hit), otherCollider(&affected), isFlyingCharacterFiery(isFiery) {
  const Shape &first = hit.WorldShape(), &second = affected.WorldShape();
  const ClosestPair closest = ClosestPoints(first, second);
  // Overlapping shapes have no nearest pair to use, so the centres decide: (0, 0) and (10, 4) give
  // (5, 2).
  point = closest.distance > 0 ? closest.onFirst : (first.Centre() + second.Centre()) * 0.5f;
}

void CollidableObject::OnCreate() {
  currentMaxVelocity = maxVelocity;
  currentVelocityCurve = velocityCurve;
}

CollisionReactionType CollidableObject::CollisionAction() {
  // None means undecided: the configured action is then stored and stays until a subclass writes
  // another. A kind that decides per hit has to do so in CollidePreBegin, before the flyer asks.
  if (currentCollisionAction == CollisionReactionType::None) currentCollisionAction = collisionAction;
  return currentCollisionAction;
}

void CollidableObject::CollidePreBegin(const CustomCollision2D&) {
  FlightEvents::OnShake.Raise(collideShakeDuration, collideShakeRadius);
  VibrationManager::Instance()->PlayVibration(collideVibration);
  const auto boosters = BoostersInventory::Instance();
  if (!boosters->IsBoostersAvailable()) return;
  // Progress goes by the configured action, so a subclass's choice for a single hit does not count
  // here. The ground is left out, although it may reset too.
  if (collisionAction == CollisionReactionType::Reset && collidableType != CollidableType::Ground)
    boosters->TrackBoosterUnlockProgress(BoosterType::Shield, 1);
  if (collisionAction == CollisionReactionType::Add) boosters->TrackBoosterUnlockProgress(BoosterType::Spring, 1);
}
void CollidableObject::PlayCollideAudio() { AudioManager::Instance()->PlayAudioWithKey(collideSoundName); }
void CollidableObject::CollidePostBegin(const CustomCollision2D&) { PlayCollideAudio(); }

Bounce CollidableObject::RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2) {
  // Who is level or already rising has nothing to bounce off and keeps its velocity.
  if (!(currentVelocity.y < 0)) return {currentVelocity, yVelocityChangeDuration};
  const float magnitude = currentVelocity.Length(), range = currentMaxVelocity - minVelocity;
  // Equal limits would divide by zero. With limits 0 and 1000 a speed of 500 gives 0.5; if the
  // curve yields 0.8 there, the flyer leaves at 400.
  const float factor = range == 0 ? 0 : Clamp01((magnitude - minVelocity) / range);
  const float newMagnitude = currentVelocityCurve.IsEmpty() ? RecalculateMagnitude(magnitude, factor)
                                                            : magnitude * currentVelocityCurve(factor);
  // The descent below the horizontal is the ascent after it, always onward.
  const float descent = currentVelocity.Angle() + 180;
  // Flight goes towards negative x. A velocity of (-300, -300) has the angle -135, so the descent
  // is 45 and the flyer leaves up and onward at 45 degrees; a descent of 3 is raised to a minAngle
  // of 10.
  const float angle = descent < minAngle ? minAngle : std::min(descent, maxAngle);
  return {Vec2{-newMagnitude, 0}.Turned(-angle), yVelocityChangeDuration};
}

Ref<ParticleSystemHandler> CollidableObject::PlayEffect(const std::string& effectKey, bool isLoop, Vec2 position,
                                                        float angle, Node* parent, TransformMode transformMode) {
  const auto effect =
      ParticleSystemManager::Instance()->CreateSystem(effectKey, isLoop, position, angle, parent, transformMode);
  if (!effect) return {};
  // A pooled effect may still carry the scale of its last use.
  effect->GetNode().SetScale({1, 1});
  effect->Play(true);
  particleEffectsHandlers_.push_back(effect);
  return effect;
}

void CollidableObject::PreRemove() {
  // The list is emptied before the loop, so a second call cannot return an effect twice. An entry
  // may have become null in the meantime.
  for (const auto& effect : std::exchange(particleEffectsHandlers_, {}))
    if (effect) ObjectPoolHelper::ReturnToPool(effect);
}

// Null when there is no collider or no flyer above it, so callers have to check.
FlyingCharacter* CollidableObject::FlyerOf(const CustomCollision2D& collision) {
  return collision.otherCollider ? collision.otherCollider->GetNode().GetInParents<FlyingCharacter>() : nullptr;
}
