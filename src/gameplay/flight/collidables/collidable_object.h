#pragma once
#include "core/effects/particle_system_manager.h"
#include "core/types/collidable_types.h"
#include "economy/record/vibration_manager.h"
#include "engine/animation/curve.h"
#include "engine/physics/collider.h"

class FlyingCharacter;

// One hit, as every operation of a collidable gets it.
struct CustomCollision2D {
  Ref<Collider> collider;       // what was hit: the collidable's own or one below it
  Ref<Collider> otherCollider;  // the flyer's
  Vec2 point;
  bool isFlyingCharacterFiery = false;

  CustomCollision2D(const CastHit& hit, Collider& affected, bool isFiery)
      : collider(hit.collider), otherCollider(&affected), point(hit.point), isFlyingCharacterFiery(isFiery) {}
  // The point is where the two are nearest to each other; halfway between them when they overlap.
  CustomCollision2D(Collider& hit, Collider& affected, bool isFiery);
};

// How the flyer leaves a hit. A positive duration makes it keep its height for that long while its
// vertical speed eases to the new one.
struct Bounce {
  Vec2 velocity;
  float yVelocityChangeDuration = -1;
};

// Everything the flying penguin can hit: the ground, obstacles, pickups, the dead penguins of earlier
// matches. Sits on the collider's node or above it. For each hit the flyer calls, in this order:
// CollidePreBegin (may call the flyer's commands, also those that end the flight), IsNextCollideAvailable,
// RecalculateFlyingVelocity, CollisionAction, CollidePostBegin, and CollideExit once it has left.
class CollidableObject : public Component {
 public:
  REFLECT(CollidableObject, collidableType, collisionAction, isNextCollideAvailable, minAngle, maxAngle, velocityCurve,
          minVelocity, maxVelocity, yVelocityChangeDuration, canScaleCharacterAfterCollision, scalingType,
          collideSoundName, collideShakeDuration, collideShakeRadius, collideVibration)

  CollidableType Type() const { return collidableType; }
  // The effect of the current hit on the combo; the configured one unless a kind decides per hit.
  CollisionReactionType CollisionAction();

  virtual bool CanFlyingCharacterScaleAfterCollision() const { return canScaleCharacterAfterCollision; }
  virtual ScalingType CharacterScalingType() const { return scalingType; }
  virtual bool IsNextCollideAvailable() const { return isNextCollideAvailable; }  // false: this hit ends the sweep
  virtual void CollidePreBegin(const CustomCollision2D& currentCollision);
  virtual void PlayCollideAudio();
  virtual void CollidePostBegin(const CustomCollision2D& currentCollision);
  virtual void CollideExit(const CustomCollision2D& /*currentCollision*/) {}
  // `additionalVelocity` is what the flyer set aside when its dash began.
  virtual Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity);
  // Played, and given back by PreRemove. Null when there is no effect of that name.
  Ref<ParticleSystemHandler> PlayEffect(const std::string& effectKey, bool isLoop, Vec2 position, float angle,
                                        Node* parent, TransformMode transformMode);
  virtual void PreRemove();  // before it goes back to its pool

  void OnCreate() override;  // kinds with an OnCreate of their own call it first

 protected:
  static FlyingCharacter* FlyerOf(const CustomCollision2D& collision);
  // How strong the bounce is when no curve is in force; factor: 0 at the lowest speed, 1 at the highest.
  virtual float RecalculateMagnitude(float currentMagnitude, float /*factor*/) const { return currentMagnitude; }

  CollidableType collidableType = CollidableType::None;
  CollisionReactionType collisionAction = CollisionReactionType::None;
  bool isNextCollideAvailable = false;
  float minAngle = 10, maxAngle = 80;  // of the bounce, degrees
  Curve velocityCurve;                 // factor of the speed over the share below
  float minVelocity = 0, maxVelocity = 1000;
  float yVelocityChangeDuration = -1;
  bool canScaleCharacterAfterCollision = true;
  ScalingType scalingType = ScalingType::None;
  std::string collideSoundName;
  float collideShakeDuration = 0, collideShakeRadius = 0;
  HapticType collideVibration = HapticType::Selection;

  // In force now; the ground replaces them by its upgrade's.
  Curve currentVelocityCurve;
  float currentMaxVelocity = 0;
  CollisionReactionType currentCollisionAction = CollisionReactionType::None;

 private:
  std::vector<Ref<ParticleSystemHandler>> particleEffectsHandlers_;
};
