#pragma once
#include "core/singletons/singleton_component.h"
#include "economy/boosters/booster.h"
#include "economy/roulette/roulette_reward_info.h"
#include "economy/upgrades/upgrade_info.h"

class RemoteConfigService;

// What the wheel stops at.
struct RoulettePrize {
  RouletteRewardType type = RouletteRewardType::None;
  int amount = 0;  // of coins or gems
  UpgradeType upgrade = UpgradeType::None;
  std::optional<BoosterType> booster;
  REFLECT(RoulettePrize, type, amount, upgrade, booster)
};

// Draws the roulette's prizes by weight and pays the one that was won.
class RouletteManager : public SingletonComponent<RouletteManager> {
 public:
  REFLECT(RouletteManager, commonRewards, fakeRewards, fakeItemChance, _randomBoosterRewardInfo,
          (BoostersRouletteWeight, .remote = "BoostersRouletteWeight"))

  // Another one than the previous, so that neighbours differ.
  RouletteRewardInfo GenerateCommonReward(RouletteRewardType previousType);
  RouletteRewardInfo GenerateFakeReward();  // to be seen, never to be won
  float FakeItemChance() const { return fakeItemChance; }
  int CoinsRewardByType(RouletteRewardType type);
  // A prize is stored as soon as it is drawn. When the game ends before the wheel does, the next start pays it.
  void KeepPrize(const RoulettePrize& prize) const;
  void KeepLeastPrize();  // for a chest that is taken, until the wheel has drawn its prize
  void PayPrize();

  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  struct WeightedReward {
    const RouletteRewardInfo* info;
    float weight;
  };
  void RecalculateWeights();
  static RouletteRewardInfo Draw(const std::vector<WeightedReward>& rewards, RouletteRewardType excluded,
                                 const char* kind);
  const RouletteRewardInfo* FindCommonReward(RouletteRewardType type) const;

  std::vector<RouletteRewardInfo> commonRewards, fakeRewards;
  float fakeItemChance = 0;  // that one of the slots beside the winner is a fake
  RouletteRewardInfo _randomBoosterRewardInfo;
  int BoostersRouletteWeight = 0;

  std::vector<WeightedReward> commonWeights_, fakeWeights_;
  std::map<RouletteRewardType, float> coinMultipliers_;  // kept from their first use on
  RemoteConfigService* remoteConfigService_ = nullptr;
};
