#pragma once
#include "gameplay/flight/collidables/hard_obstacles.h"

// A fast flyer knocks the snowman at its entry over, rolls across as a snowball and bursts out at the stone.
// A slow one is stopped at the entry; one that comes from above sticks to the stone.
class IceHillObstacle : public ObstacleGeneral {
 public:
  REFLECT(IceHillObstacle, iceHillEnters, iceHillEntersColliders, exitIceHill, exitIceHillCollider, endRollingCollider,
          stoneSprite, initialStoneSprite, collisionStoneSprite, minXVelocityForStartRolling, minRollingXVelocity,
          minXVelocityForImmediateFalling, rollingFallingMaxVelocity, rollingFallingFinishHeight,
          snowmanDestroyShakeDuration, snowmanDestroyShakeRadius, snowballDestroyShakeDuration,
          snowballDestroyShakeRadius, slope)
  bool CanFlyingCharacterScaleAfterCollision() const override {
    return canScaleCharacterAfterCollision && isExitCollision_;
  }
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;
  void CollidePostBegin(const CustomCollision2D& currentCollision) override;
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2) override { return {currentVelocity}; }
  void PreRemove() override;

 protected:
  void Level_OnBoardEndFalling(const LandedBoard& board) override;

 private:
  bool IsEntry(const Ref<Collider>& collider) const;
  void HitStone(const CustomCollision2D& currentCollision, FlyingCharacter& flyer);
  static bool TryKill(FlyingCharacter& flyer, Vec2 collisionPoint);
  void KnockSnowmanOver();

  std::vector<Ref<Node>> iceHillEnters;  // the snowmen; the last one is never taken
  std::vector<Ref<Collider>> iceHillEntersColliders;
  Ref<Node> exitIceHill;
  Ref<Collider> exitIceHillCollider, endRollingCollider;
  Ref<SpriteRenderer> stoneSprite;
  Asset<Texture> initialStoneSprite, collisionStoneSprite;
  float minXVelocityForStartRolling = 1000, minRollingXVelocity = 1000, minXVelocityForImmediateFalling = 12000;
  float rollingFallingMaxVelocity = 100, rollingFallingFinishHeight = 0;
  float snowmanDestroyShakeDuration = 0.2f, snowmanDestroyShakeRadius = 12;
  float snowballDestroyShakeDuration = 0.25f, snowballDestroyShakeRadius = 18;
  StoneSlope slope;

  Ref<Node> activeIceHillEnter_;
  bool isExitCollision_ = false;
};
