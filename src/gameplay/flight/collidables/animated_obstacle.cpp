/*
 * Plays an obstacle's idle clips as an endless round and breaks it for a hit. No clip is played
 * looped; the completed event of the last idle clip or of the hit clip starts the round again
 * through SetAnimations.
 */
#include "gameplay/flight/collidables/animated_obstacle.h"

template struct Registered<AnimatedObstacle>;

void AnimatedObstacle::OnEnable() {
  ObstacleGeneral::OnEnable();
  if (obstacleAnimation)
    Listen(obstacleAnimation->Player().completed, [this](const Clip& clip) { ObstacleAnimation_State_Complete(clip); });
}

void AnimatedObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  ObstacleGeneral::Init(position, maxRightBoundXPosition);
  // Subclasses may swap this copy for a single hit, so Init takes it afresh from the configured
  // name.
  currentCollisionAnimationName_ = collisionAnimationName;
  SetAnimations();
}

void AnimatedObstacle::SetAnimations() {
  if (!obstacleAnimation) return;
  // The first clip replaces whatever is running, and the others wait behind it.
  for (bool isFirst = true; const std::string& clip : idleAnimationSequence)
    std::exchange(isFirst, false) ? obstacleAnimation->Play(clip, false) : obstacleAnimation->Queue(clip, false);
}

void AnimatedObstacle::CollidePostBegin(const CustomCollision2D& currentCollision) {
  ObstacleGeneral::CollidePostBegin(currentCollision);
  if (obstacleAnimation && !currentCollisionAnimationName_.empty())
    obstacleAnimation->Play(currentCollisionAnimationName_, false);
}

void AnimatedObstacle::ObstacleAnimation_State_Complete(const Clip& clip) {
  // back() needs a sequence that is not empty. Clips are told apart by name, so the last name must
  // not occur earlier in the sequence or the round starts over too soon.
  const bool isIdleOver = !idleAnimationSequence.empty() && clip.name == idleAnimationSequence.back();
  if (isIdleOver || clip.name == currentCollisionAnimationName_) SetAnimations();
}
