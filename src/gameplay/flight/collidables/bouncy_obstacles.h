/*
 * Declares variants of the animated obstacle that differ in what follows a hit: the seal changes
 * to another idle clip, the walrus has a second collider with a push and a clip of its own, and
 * the mushrooms keep the inherited behaviour.
 */
#pragma once
#include "gameplay/flight/collidables/animated_obstacle.h"

// The friendly ones: the flyer bounces off their backs and flies on faster.

class SealObstacle : public AnimatedObstacle {
 public:
  REFLECT(SealObstacle, idleAfterCollisionAnimationName)
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;

 protected:
  void ObstacleAnimation_State_Complete(const Clip& clip) override;

 private:
  std::string idleAfterCollisionAnimationName;  // proud or dizzy from then on
};

class WalrusObstacle : public AnimatedObstacle {
 public:
  REFLECT(WalrusObstacle, tailCollider, tailSpeedIncreasingVector, tailCollisionAnimationName, leftResultAnimationName,
          rightResultAnimationName)
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;

 protected:
  void Level_OnBoardEndFalling(const LandedBoard& board) override;

 private:
  Ref<Collider> tailCollider;  // throws farther
  // Takes the place of the push in force when the tail was struck.
  Vec2 tailSpeedIncreasingVector;
  std::string tailCollisionAnimationName, leftResultAnimationName, rightResultAnimationName;
};

// Adds no behaviour; it is a type of its own so that it can be registered under its own name.
class MushroomsObstacle : public AnimatedObstacle {
 public:
  REFLECT(MushroomsObstacle)
};
