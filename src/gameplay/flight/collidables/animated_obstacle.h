#pragma once
#include "engine/animation/skeleton_animation.h"
#include "gameplay/flight/collidables/obstacle_general.h"

// An obstacle with a skeleton: it idles through a sequence of clips and answers a hit with one of its own.
class AnimatedObstacle : public ObstacleGeneral {
 public:
  REFLECT(AnimatedObstacle, (obstacleAnimation, .optional = true), idleAnimationSequence, collisionAnimationName)
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void OnEnable() override;
  void CollidePostBegin(const CustomCollision2D& currentCollision) override;

 protected:
  virtual void ObstacleAnimation_State_Complete(const Clip& clip);
  void SetAnimations();  // the idle sequence from its start

  Ref<SkeletonAnimation> obstacleAnimation;
  std::vector<std::string> idleAnimationSequence;
  std::string collisionAnimationName;
  std::string currentCollisionAnimationName_;  // of this hit
};
