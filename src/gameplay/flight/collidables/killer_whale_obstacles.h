#pragma once
#include "gameplay/flight/collidables/animated_obstacle.h"

// The base of both whales: a slow flyer is eaten, a fast one bounces off.
class KillerWhaleObstacle : public ObstacleGeneral {
 public:
  REFLECT(KillerWhaleObstacle, obstacleAnimation, eatingAnimationName, boomAnimationName, iceholeEffectsTransform)
  void OnEnable() override;
  void UpdateObstacle(const RoadStep& step) override;

 protected:
  void Eat(const CustomCollision2D& currentCollision, FlyingCharacter& flyer);
  void PlayInHole(const char* effect);

  Ref<SkeletonAnimation> obstacleAnimation;
  std::string eatingAnimationName, boomAnimationName;
  Ref<Node> iceholeEffectsTransform;
  Vec2 flyerVelocity_;
};

// Leaps out of its hole as the flyer comes.
class KillerWhaleJumpingObstacle : public KillerWhaleObstacle {
 public:
  REFLECT(KillerWhaleJumpingObstacle, fallingStartVelocity, fallingGravityAcceleration, bounceCollider,
          maxXVelocityForKillFlyingCharacter, distanceBetweenKillerWhaleAndFlyingCharacter, headTransform,
          jumpAnimationName, idleAnimationName, appearEventName, waterEventName)
  void OnEnable() override;
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void UpdateObstacle(const RoadStep& step) override;
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;

 private:
  Vec2 fallingStartVelocity{-600, 400};
  float fallingGravityAcceleration = -3500;
  Ref<Collider> bounceCollider;  // its nose: knocks the flyer down
  float maxXVelocityForKillFlyingCharacter = 2500;
  float distanceBetweenKillerWhaleAndFlyingCharacter = 0.3f;  // seconds before the flyer is there
  Ref<Node> headTransform;
  std::string jumpAnimationName, idleAnimationName, appearEventName, waterEventName;
  bool hasJumped_ = false;
};

// Swims on its back beside the road.
class KillerWhaleSwimmingObstacle : public KillerWhaleObstacle {
 public:
  REFLECT(KillerWhaleSwimmingObstacle, killFlyingCharacterXVelocity, disappearAnimationName, idleAnimations,
          waterEventName)
  void OnEnable() override;
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;

 private:
  float killFlyingCharacterXVelocity = 1500;
  std::string disappearAnimationName, waterEventName;
  std::vector<std::string> idleAnimations;
};
