#pragma once
#include "economy/upgrades/upgrade_info.h"

// Cannot be bought: it gains a level whenever one of the upgrades it depends on does.
class UpgradeAutomaticInfo : public UpgradeInfo {
 public:
  REFLECT(UpgradeAutomaticInfo, dependentUpgradesTypes)
  int MaxLevel() const override;  // of all it depends on, together
  void UpgradeLevel(const std::string& reason, float price) override;
  void OnEnable() override;

 protected:
  float LevelFactor() const;  // of the way to the last level

 private:
  std::vector<UpgradeType> dependentUpgradesTypes;
};

class UpgradeAutomaticCalculated : public UpgradeAutomaticInfo {
 public:
  REFLECT(UpgradeAutomaticCalculated)
};

// Between which distances helpful things become common on the road.
struct GenerationInfo {
  float startPositiveObstaclesGenerationDistance = 0, finishPositiveObstaclesGenerationDistance = 0;
  REFLECT(GenerationInfo, startPositiveObstaclesGenerationDistance, finishPositiveObstaclesGenerationDistance)
};
class UpgradeGeneration : public UpgradeAutomaticInfo {
 public:
  REFLECT(UpgradeGeneration, startGeneration, finishGeneration, startGenerationDistanceCurve,
          finishGenerationDistanceCurve)
  GenerationInfo CurrentGenerationValue() const;

 private:
  GenerationInfo startGeneration, finishGeneration;
  Curve startGenerationDistanceCurve, finishGenerationDistanceCurve;
};

// The farther the player can fly, the faster the road goes by.
struct VelocityIncreasingInfo {
  float distanceMultiplier = 1, xVelocityMultiplier = 1;
  REFLECT(VelocityIncreasingInfo, distanceMultiplier, xVelocityMultiplier)
};
class UpgradeVelocityIncreasing : public UpgradeAutomaticInfo {
 public:
  REFLECT(UpgradeVelocityIncreasing, startVelocityIncreasing, finishVelocityIncreasing, distanceMultiplierCurve,
          xVelocityMultiplierCurve)
  VelocityIncreasingInfo CurrentVelocityIncreasingValue() const;
  float DistanceNormalizeMultiplier() const;  // into the distances of the first level

 private:
  VelocityIncreasingInfo startVelocityIncreasing, finishVelocityIncreasing;
  Curve distanceMultiplierCurve, xVelocityMultiplierCurve;
};
