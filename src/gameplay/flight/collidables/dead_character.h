#pragma once
#include "engine/animation/skeleton_animation.h"
#include "gameplay/flight/collidables/collidable_object.h"

// The penguin of an earlier match, lying on the road. The flyer bounces off it and kicks it away.
class DeadCharacter : public CollidableObject {
 public:
  static inline Event<DeadCharacter&> OnDeadFlyingCharacterRemoved;  // it was kicked
  REFLECT(DeadCharacter, bodyAnimation, speedIncreasingVector, animations, deathCharacterCollisionEffects,
          leftBorderXOffset, rightBorderXOffset)

  void Init(Vec2 initRelativeSpeed, float xPosition);
  void UpdateDeadCharacter(Vec2 characterOffset, float leftCameraXPosition, float rightCameraXPosition);
  SkeletonAnimation& BodyAnimation() const { return *bodyAnimation; }

  void CollidePostBegin(const CustomCollision2D& currentCollision) override;
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) override;

 private:
  struct DeadFlyingAnimations {
    std::string idleAnimation, kickAnimation;
    REFLECT(DeadFlyingAnimations, idleAnimation, kickAnimation)
  };
  Ref<SkeletonAnimation> bodyAnimation;
  Vec2 speedIncreasingVector;  // what it adds to the flyer's speed
  std::vector<DeadFlyingAnimations> animations;
  std::vector<std::string> deathCharacterCollisionEffects;
  float leftBorderXOffset = 200, rightBorderXOffset = 200;
  Vec2 relativeSpeed_;
};
