/*
 * Moves a reward's weight and multiplier from start to finish by a curve over upgrade
 * completeness: from 10 to 30, a curve value of 0.5 gives 20.
 */
#include "economy/roulette/roulette_reward_info.h"

#include "economy/upgrades/upgrade_manager.h"

namespace {
float Between(float start, float finish, const Curve& curve) {
  return start + (finish - start) * curve(UpgradeManager::Instance()->UpgradesCompletnessFactor());
}
}  // namespace

float RouletteRewardInfo::CalculateWeight() const { return Between(startWeight, finishWeight, weightCurve); }
float RouletteRewardInfo::RewardMultiplier() const {
  return Between(startRewardMultiplier, finishRewardMultiplier, rewardCurve);
}
