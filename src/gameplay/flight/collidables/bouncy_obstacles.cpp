/*
 * Gives the seal and the walrus their own answers to a hit and counts each hit towards a mission.
 * The walrus picks its push and clip in CollidePreBegin, because the bounce and CollidePostBegin
 * read them afterwards.
 */
#include "gameplay/flight/collidables/bouncy_obstacles.h"

#include "meta/missions/missions_manager.h"

template struct Registered<SealObstacle>;
template struct Registered<WalrusObstacle>;
template struct Registered<MushroomsObstacle>;

void SealObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  AnimatedObstacle::CollidePreBegin(currentCollision);
  MissionsManager::Instance()->AddMissionProgress(MissionType::BouncyPengui, 1);
}
void SealObstacle::ObstacleAnimation_State_Complete(const Clip& clip) {
  // The clip is not looped but started again by its own completion, so the seal keeps to it and
  // does not go back to the idle sequence until SetAnimations runs again.
  if (clip.name == currentCollisionAnimationName_ || clip.name == idleAfterCollisionAnimationName)
    obstacleAnimation->Play(idleAfterCollisionAnimationName, false);
  else
    AnimatedObstacle::ObstacleAnimation_State_Complete(clip);
}

void WalrusObstacle::Init(Vec2 position, float maxRightBoundXPosition) {
  AnimatedObstacle::Init(position, maxRightBoundXPosition);
  tailCollider->SetEnabled(true);
}
void WalrusObstacle::CollidePreBegin(const CustomCollision2D& currentCollision) {
  AnimatedObstacle::CollidePreBegin(currentCollision);
  // This stands after the base call, so for a tail hit these two values have the last word. A hit
  // elsewhere keeps what the base and Init left.
  if (currentCollision.collider == tailCollider) {
    currentSpeedIncreasingVector_ = tailSpeedIncreasingVector;
    currentCollisionAnimationName_ = tailCollisionAnimationName;
  }
  MissionsManager::Instance()->AddMissionProgress(MissionType::BouncyPengui, 1);
  // Both colliders go off whichever was hit, so that one pass over the walrus cannot count as two
  // hits.
  tailCollider->SetEnabled(false);
  obstacleCollider->SetEnabled(false);
}
void WalrusObstacle::Level_OnBoardEndFalling(const LandedBoard& board) {
  AnimatedObstacle::Level_OnBoardEndFalling(board);
  LeaveBoard(*obstacleAnimation, board, leftResultAnimationName, rightResultAnimationName);
}
