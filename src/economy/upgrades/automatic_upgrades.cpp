/*
 * Lets some upgrades level up by themselves when others do, and derives road settings from the
 * level reached. Each one listens for level-ups, takes a level when a listed upgrade gained one,
 * and turns its level into a share of the highest level. The generation and velocity upgrades send
 * that share through their curves to blend a start setting into a finish setting.
 */
#include "economy/upgrades/automatic_upgrades.h"

#include "core/logging/custom_debug.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/math/vec2.h"

template struct Registered<UpgradeAutomaticCalculated>;
template struct Registered<UpgradeGeneration>;
template struct Registered<UpgradeVelocityIncreasing>;

int UpgradeAutomaticInfo::MaxLevel() const {
  int sum = 0;
  // Without a manager, or for upgrades it doesn't know, nothing is added, so the result can be 0
  // and LevelFactor has to check for it.
  const auto manager = UpgradeManager::InstanceIfExist();
  for (const auto dependent : dependentUpgradesTypes)
    if (const auto* upgrade = manager ? manager->GetUpgradeInfo(dependent) : nullptr) sum += upgrade->MaxLevel();
  return sum;
}
void UpgradeAutomaticInfo::OnEnable() {
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this](UpgradeType leveledUp) {
    // Its own level-up is ignored even if it lists itself; otherwise one level could set off the
    // next.
    if (leveledUp == upgradeType ||
        std::ranges::find(dependentUpgradesTypes, leveledUp) == dependentUpgradesTypes.end())
      return;
    // Names the base version on purpose: the override below only warns and would leave the level
    // as it is.
    UpgradeInfo::UpgradeLevel("none", 0);
  });
}
void UpgradeAutomaticInfo::UpgradeLevel(const std::string&, float) {
  CustomDebug::LogWarning("You can't upgrade {} manually!", NameOf(upgradeType));
}
float UpgradeAutomaticInfo::LevelFactor() const {
  // Level 30 of 120 gives 0.25.
  return MaxLevel() > 0 ? static_cast<float>(Level()) / static_cast<float>(MaxLevel()) : 0;
}

GenerationInfo UpgradeGeneration::CurrentGenerationValue() const {
  const float f = LevelFactor();
  return {Lerp(startGeneration.startPositiveObstaclesGenerationDistance,
               finishGeneration.startPositiveObstaclesGenerationDistance, Clamp01(startGenerationDistanceCurve(f))),
          Lerp(startGeneration.finishPositiveObstaclesGenerationDistance,
               finishGeneration.finishPositiveObstaclesGenerationDistance, Clamp01(finishGenerationDistanceCurve(f)))};
}

VelocityIncreasingInfo UpgradeVelocityIncreasing::CurrentVelocityIncreasingValue() const {
  const float f = LevelFactor();
  const auto &start = startVelocityIncreasing, &finish = finishVelocityIncreasing;
  return {Lerp(start.distanceMultiplier, finish.distanceMultiplier, Clamp01(distanceMultiplierCurve(f))),
          Lerp(start.xVelocityMultiplier, finish.xVelocityMultiplier, Clamp01(xVelocityMultiplierCurve(f)))};
}
float UpgradeVelocityIncreasing::DistanceNormalizeMultiplier() const {
  // If the multiplier has grown from 1 to 2.5, this gives 0.4, and a distance of 1000 counts as
  // 400.
  return startVelocityIncreasing.distanceMultiplier / CurrentVelocityIncreasingValue().distanceMultiplier;
}
