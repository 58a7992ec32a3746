#pragma once
#include "gameplay/flight/collidables/obstacle_general.h"

class IZbdService;
class ObstacleManager;
class Services;
struct ZbdSettings;

// Where pickups hang. Remote configuration may replace it as a whole.
struct ObstacleGenerationConfig {
  float MinCoinsYPosition = 250, MaxCoinsYPosition = 1200;
  float CoinsGenerationChance = 0.8f;
  float MinGemsYPosition = 1300, MaxGemsYPosition = 4000;  // from the lower one on gems lie on the way of the flight
  float DistanceBetweenCheatedGems = 5000;                 // at a score multiplier of 1
  float GemsTrajectoryLineOffset = 50;
  float GemsGenerationUpperTrajectoryLineChance = 0.5f, GemsGenerationOnTrajectoryLineChance = 0.6f;
  float MinDistanceBetweenMoney = 1000, MaxDistanceBetweenMoney = 5000;
  int MaxMoneyCount = 5;
  REFLECT(ObstacleGenerationConfig, MinCoinsYPosition, MaxCoinsYPosition, CoinsGenerationChance, MinGemsYPosition,
          MaxGemsYPosition, DistanceBetweenCheatedGems, GemsTrajectoryLineOffset,
          GemsGenerationUpperTrajectoryLineChance, GemsGenerationOnTrajectoryLineChance, MinDistanceBetweenMoney,
          MaxDistanceBetweenMoney, MaxMoneyCount)
};
struct ZbdCoinsGenerationConfig {
  float MinDistanceBetweenPeriodicBitcoins = 650, MaxDistanceBetweenPeriodicBitcoins = 750;
  float MinBitcoinYPosition = 150, MaxBitcoinYPosition = 400;
  REFLECT(ZbdCoinsGenerationConfig, MinDistanceBetweenPeriodicBitcoins, MaxDistanceBetweenPeriodicBitcoins,
          MinBitcoinYPosition, MaxBitcoinYPosition)
};

// Hangs coins, gems and now and then a bitcoin ahead of the flyer, mostly on the way that it will fly.
class PickupPlacement {
 public:
  REFLECT(PickupPlacement, money, bitcoins, (ObstacleGenerationConfigJson, .remote = "ObstacleGenerationConfig"),
          (PenguinCoinGenerationConfigJson, .remote = "PenguinCoinGenerationConfig"))
  void Construct(Services& services);
  void ApplyRemoteConfigs();
  void Init();  // for a new match
  void Update(ObstacleManager& road, const RoadStep& step);
  bool Forget(ObstacleGeneral& pickup);                                        // false when it isn't one of these
  const std::vector<Ref<ObstacleGeneral>>& OnRoad() const { return onRoad_; }  // the farthest last

 private:
  struct Heights {
    float lowest, highest;
  };
  void LogBitcoin(Vec2 position, std::ptrdiff_t found, bool isOnWay) const;
  bool HangCoin(ObstacleType type, float x, float bound, Heights heights);
  void HangGem(float lastX);
  void HangGemOnWay();
  float RoadX(Vec2 point) const;  // where the road must hold something now, to have it there in time
  void DrawNext(bool isSpacingDrawn);
  void DrawNextBitcoin();
  float DistanceBetweenGemsOnWay() const;

  ObstacleGenerationConfig money;
  ZbdCoinsGenerationConfig bitcoins;
  std::string ObstacleGenerationConfigJson, PenguinCoinGenerationConfigJson;

  const IZbdService* zbdService_ = nullptr;
  const ZbdSettings* zbdSettings_ = nullptr;
  ObstacleManager* road_ = nullptr;
  const RoadStep* step_ = nullptr;  // that runs
  std::vector<Ref<ObstacleGeneral>> onRoad_;
  float spacing_ = 0;
  ObstacleType next_ = ObstacleType::Coin;
  float lastGemOnWayX_ = 0;
  float lastBitcoinDistance_ = 0, nextBitcoinDistance_ = 0;
};
