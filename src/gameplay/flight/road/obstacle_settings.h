#pragma once
#include "core/types/collidable_types.h"
#include "gameplay/level/locations/background_type.h"

// One row of a weighted list: what may be placed, and from when on.
struct ObstacleGenerationSettings {
  ObstacleType Type = ObstacleType::None;
  float Weight = 1;
  int MinMatchesCountForAppear = 0;
  float MinDistanceForAppear = 0;
  BackgroundType BackgroundForAppear{};  // the locations where it lives
  REFLECT(ObstacleGenerationSettings, Type, Weight, MinMatchesCountForAppear, MinDistanceForAppear, BackgroundForAppear)
};

// The least way between two of a kind.
struct ObstacleDistanceGenerationInfo {
  ObstacleType Type = ObstacleType::None;
  float DistanceBetweenObstacles = 0;
  REFLECT(ObstacleDistanceGenerationInfo, Type, DistanceBetweenObstacles)
  float lastX = 0;  // where the last one was placed, on a road that stands still
};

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
