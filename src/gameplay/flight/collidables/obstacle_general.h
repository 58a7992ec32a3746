#pragma once
#include "gameplay/flight/collidables/collidable_object.h"
#include "gameplay/flight/match.h"
#include "gameplay/flight/road/road_place.h"

class DeadCharacter;
class SkeletonAnimation;

// What the road generator places ahead of the flyer. It comes from a pool, is hit at most once through its
// main collider, and throws the flyer on with a boost of its own.
class ObstacleGeneral : public CollidableObject {
 public:
  REFLECT(ObstacleGeneral, obstacleType, road, speedIncreasingVector, isSpeedIncreasingAffectedByUpgrade,
          minResultVelocity, maxResultVelocity, (obstacleCollider, .optional = true), leftBorderOffset,
          rightBorderOffset, leftBorderOffsetDuvivuMode, leftBorderMaxOffsetDuvivuMode, leftBorderOffsetFactorCurve,
          leftColliderBorderOffset, rightColliderBorderOffset, positiveColliderYPosition, canPlayEffectOnResult,
          canDisableObstacle, (resultDestructionTransform, .optional = true), resultDestructionEffectName,
          backgroundOffsetMultipliersSettings)

  // Its right border never lies beyond the bound.
  virtual void Init(Vec2 position, float maxRightBoundXPosition);
  virtual void UpdateObstacle(const RoadStep& step);
  virtual bool CanTutorialCollide() const { return isCollidableAvailable_; }
  void RecalculateDeadFlyingCharacterPosition(DeadCharacter& deadCharacter) const;  // out from under it

  ObstacleType Kind() const { return obstacleType; }
  const RoadPlace& Road() const { return road; }
  Vec2 CurrentSpeedIncreasingVector() const;
  float PositiveColliderYPosition() const { return positiveColliderYPosition; }  // where a dash meets it
  float LeftColliderXPosition() const { return X() - leftColliderBorderOffset; }
  float RightColliderXPosition() const { return X() + rightColliderBorderOffset; }
  float LeftObstaclePosition() const { return X() - leftBorderOffset; }
  float RightObstaclePosition() const { return X() + rightBorderOffset; }
  // Where the next one may stand: another place at each call. `gapFactor` widens the gap.
  float LeftObstaclePositionDuvivuMode(BackgroundType place, float gapFactor) const;

  void OnCreate() override;
  void OnEnable() override;
  void CollidePostBegin(const CustomCollision2D& currentCollision) override;
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) override;

 protected:
  virtual void Level_OnBoardEndFalling(const LandedBoard& board);
  void GiveWayToBoard();
  bool IsCovered(const LandedBoard& board) const;
  // Leaves to the side of the board that it is on.
  void LeaveBoard(SkeletonAnimation& animation, const LandedBoard& board, const std::string& leftClip,
                  const std::string& rightClip) const;
  float X() const { return GetNode().WorldPosition().x; }
  static bool IsFlying(const FlyingCharacter& flyer);  // freely or dashing
  void Vanish();                                       // until its next use
  // An effect that outlives the obstacle.
  void PlayLeftBehind(const std::string& effectKey, Vec2 position);
  // How the flyer comes out again after it was swallowed or rolled away: never downward, never slower.
  Vec2 ExitVelocity(Vec2 flyerVelocity) const;

  ObstacleType obstacleType = ObstacleType::None;
  RoadPlace road;
  Vec2 speedIncreasingVector;
  bool isSpeedIncreasingAffectedByUpgrade = false;
  Vec2 minResultVelocity, maxResultVelocity{10000, 10000};
  Ref<Collider> obstacleCollider;
  float leftBorderOffset = 200, rightBorderOffset = 200;
  float leftBorderOffsetDuvivuMode = 600, leftBorderMaxOffsetDuvivuMode = 1400;  // the gap to the next one
  Curve leftBorderOffsetFactorCurve;
  float leftColliderBorderOffset = 150, rightColliderBorderOffset = 150;
  float positiveColliderYPosition = 150;
  bool canPlayEffectOnResult = false, canDisableObstacle = false;
  Ref<Node> resultDestructionTransform;
  std::string resultDestructionEffectName;
  std::vector<BackgroundOffsetMultiplierSetting> backgroundOffsetMultipliersSettings;

  float roadSpeed_ = 0;  // of its last step
  std::vector<Ref<ParticleSystemHandler>> leftBehind_;
  Vec2 currentSpeedIncreasingVector_;
  bool isCollidableAvailable_ = false;
  bool hasVanished_ = false;
  bool holdsFlyer_ = false;  // no board takes it away then
};
