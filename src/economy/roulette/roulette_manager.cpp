/*
 * Draws roulette rewards by weight, works out what the coin rewards are worth, and pays a stored
 * prize. Weights are computed at the first draw and kept; an upgrade throws the common ones away,
 * so the next common draw computes them anew. The prize travels through the preferences: KeepPrize
 * writes it, and PayPrize reads it, clears it and hands it to the record, the upgrades or the
 * boosters. PayPrize also runs on the preload event, which picks up a prize left from before.
 */
#include "economy/roulette/roulette_manager.h"

#include "core/game_events.h"
#include "core/keys/analytics_keys.h"
#include "core/util/common_utility.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<RouletteManager>;

namespace {
constexpr auto kPrizeKey = "roulette_prize";  // drawn and not yet paid
}

void RouletteManager::Construct(Services& services) { remoteConfigService_ = services.Find<RemoteConfigService>(); }
void RouletteManager::OnEnable() {
  // Binding comes before the next line, which copies the booster weight into the reward; a value
  // bound later would not be in that copy.
  if (remoteConfigService_) remoteConfigService_->Bind(*this);
  _randomBoosterRewardInfo.startWeight = static_cast<float>(BoostersRouletteWeight);
  // Weights depend on how far the upgrades are filled, so each upgrade makes them stale. An empty
  // list is the sign for GenerateCommonReward to compute them again.
  Listen(UpgradeInfo::OnUpgrade, [this](const UpgradeInfo&, const std::string&, float) { commonWeights_.clear(); });
  Listen(GameEvents::OnGamePreLoad, &RouletteManager::PayPrize);
}

// ---- the draw ----
void RouletteManager::RecalculateWeights() {
  // The booster reward joins once, when the first booster is unlocked. It must be added before the
  // weights are collected: they point into commonRewards, and a growing vector may move its
  // elements.
  if (BoostersInventory::Instance()->IsAnyBoosterUnlocked() && !FindCommonReward(RouletteRewardType::Booster))
    commonRewards.push_back(_randomBoosterRewardInfo);
  commonWeights_.clear();
  for (const auto& reward : commonRewards)
    if (reward.type != RouletteRewardType::Upgrade || !UpgradeManager::Instance()->IsAllUpgradesCompleted())
      commonWeights_.push_back({&reward, reward.CalculateWeight()});
}
RouletteRewardInfo RouletteManager::GenerateCommonReward(RouletteRewardType previousType) {
  if (commonWeights_.empty()) RecalculateWeights();
  return Draw(commonWeights_, previousType, "common");
}
RouletteRewardInfo RouletteManager::GenerateFakeReward() {
  if (fakeWeights_.empty())
    for (const auto& reward : fakeRewards) fakeWeights_.push_back({&reward, reward.CalculateWeight()});
  return Draw(fakeWeights_, RouletteRewardType::None, "fake");
}

RouletteRewardInfo RouletteManager::Draw(const std::vector<WeightedReward>& rewards, RouletteRewardType excluded,
                                         const char* kind) {
  // The excluded type counts as 0 both in the total and in the walk below, so the two stay in
  // step.
  const auto weightOf = [=](const WeightedReward& r) { return r.info->type == excluded ? 0 : r.weight; };
  float total = 0;
  for (const auto& reward : rewards) total += weightOf(reward);
  // With weights 50, 30 and 20 and the second excluded, the total is 70. A drawn 60 passes the
  // first (sum 50), skips the second and stops at the third (sum 70).
  const float drawn = Random::Range(1.f, total);  // weights count from 1
  float sum = 0;
  for (const auto& reward : rewards) {
    sum += weightOf(reward);
    if (weightOf(reward) > 0 && sum >= drawn) return *reward.info;
  }
  // Reached when the list is empty or holds nothing but zero weights; the caller then gets a
  // reward of type None.
  CustomDebug::LogError("Wrong {} reward generating!", kind);
  return {};
}

// ---- the payment ----
const RouletteRewardInfo* RouletteManager::FindCommonReward(RouletteRewardType type) const {
  // The pointer leads into commonRewards and is good only until that vector changes.
  const auto found = std::ranges::find(commonRewards, type, &RouletteRewardInfo::type);
  return found == commonRewards.end() ? nullptr : &*found;
}
int RouletteManager::CoinsRewardByType(RouletteRewardType type) {
  using enum RouletteRewardType;
  constexpr int kRoundTo = 100;
  const auto* reward = FindCommonReward(type);
  // Types that don't pay coins, and coin types missing from the rewards, are worth 0.
  if (!reward || (type != CoinsSmall && type != CoinsMedium && type != CoinsLarge && type != CoinsJackpot)) return 0;
  // try_emplace keeps the first multiplier of each type, while the average price is read at each
  // call. A multiplier of 1.5 and an average price of 840 give 1260, which is then rounded in
  // steps of 100.
  const float multiplier = coinMultipliers_.try_emplace(type, reward->RewardMultiplier()).first->second;
  return CommonUtility::RoundToValue(static_cast<int>(multiplier * UpgradeManager::Instance()->AverageUpgradesPrice()),
                                     kRoundTo);
}

void RouletteManager::KeepPrize(const RoulettePrize& prize) const {
  CustomPrefs::SetObjectValue(kPrizeKey, prize, true);
}
void RouletteManager::KeepLeastPrize() {
  constexpr auto kLeast = RouletteRewardType::CoinsSmall;
  KeepPrize({.type = kLeast, .amount = CoinsRewardByType(kLeast)});
}
void RouletteManager::PayPrize() {
  const auto prize = CustomPrefs::GetObjectValue<RoulettePrize>(kPrizeKey);
  CustomPrefs::SetString(kPrizeKey, "");  // first: whoever hears of the payment may write the preferences
  constexpr auto kItem = "chest_open", kCategory = "roulete_reward";
  const auto record = StatisticsManager::Instance();
  switch (prize.type) {
    case RouletteRewardType::None:
      return;
    case RouletteRewardType::Upgrade:
      if (prize.upgrade != UpgradeType::None)
        UpgradeManager::Instance()->IncrementFreeUpgrade(prize.upgrade);
      else
        CustomDebug::LogError("Error upgrade opening reward!");
      return;
    case RouletteRewardType::GemsMedium:
    case RouletteRewardType::GemsJackpot:
      return record->AddGems(static_cast<float>(prize.amount), kItem, kCategory);
    case RouletteRewardType::Booster: {
      if (!prize.booster) return;
      const auto boosters = BoostersInventory::Instance();
      boosters->AddBooster(*prize.booster);
      return boosters->ReportBoosterAction(*prize.booster, BoosterAction::Get, AnalyticsKeys::Roulette);
    }
    // The four coin types end here, and so do the emoji and the penguin, with whatever amount was
    // stored for them.
    default:
      return record->AddCoins(static_cast<float>(prize.amount), kItem, kCategory);
  }
}
