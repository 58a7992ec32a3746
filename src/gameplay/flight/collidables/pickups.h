#pragma once
#include "economy/boosters/booster.h"
#include "gameplay/flight/collidables/animated_obstacle.h"

// Things in the air, each taken on its own; the flyer passes through them. Each has its collider on its node.
class PickupGroup : public AnimatedObstacle {
 public:
  REFLECT(PickupGroup, items)
  void OnCreate() override;
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void CollidePostBegin(const CustomCollision2D& currentCollision) override;
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2) override { return {currentVelocity}; }
  void PreRemove() override;

 protected:
  virtual void Collect(const CustomCollision2D& currentCollision) = 0;
  std::vector<Ref<Node>> items;

 private:
  std::vector<Vec2> initialPositions_;
};

class CoinObstacle : public PickupGroup {
 public:
  REFLECT(CoinObstacle, coinWeight, (BoostersMagnetRadius, .remote = "BoostersMagnetRadius"),
          (BoostersMagnetSpeed, .remote = "BoostersMagnetSpeed"))
  void Construct(Services& services) override;
  int CoinWeight() const { return coinWeight; }
  void OnCreate() override;
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void UpdateObstacle(const RoadStep& step) override;

 protected:
  void Collect(const CustomCollision2D& currentCollision) override;
  virtual void AddCoins();

 private:
  void Pull(const RoadStep& step);
  int coinWeight = 10;
  float BoostersMagnetRadius = 600, BoostersMagnetSpeed = 3000;
  std::vector<float> magnetDurations_;  // how long each has been pulled
  bool isMagnetismEnabled_ = false;
};

// Pays through the bitcoin-rewards program instead of the coin balance.
class BitcoinObstacle : public CoinObstacle {
 public:
  REFLECT(BitcoinObstacle, (RewardPerCoin, .remote = "RewardPerCoin"))
  void Construct(Services& services) override;

 protected:
  void AddCoins() override;

 private:
  int RewardPerCoin = 0;
  class IZbdService* zbdService_ = nullptr;
};

class GemObstacle : public PickupGroup {
 public:
  REFLECT(GemObstacle, gemWeight)
  void Init(Vec2 position, float maxRightBoundXPosition) override;

 protected:
  void Collect(const CustomCollision2D& currentCollision) override;

 private:
  int gemWeight = 10;
};

// Stands on the road and bursts open when the flyer bounces off it; its prize waits until after the match.
class ChestObstacle : public AnimatedObstacle {
 public:
  static inline Event<> OnChestOpened;
  REFLECT(ChestObstacle, chestCollisionEffectParentTransform)
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void CollidePostBegin(const CustomCollision2D& currentCollision) override;

 protected:
  void ObstacleAnimation_State_Complete(const Clip& clip) override;

 private:
  Ref<Node> chestCollisionEffectParentTransform;
};
