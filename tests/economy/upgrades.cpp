/*
 * Checks the upgrades a player buys and the automatic ones that rise along with them. Raising a
 * menu upgrade stores its level under its name, reports the purchase and lifts the automatic
 * upgrades that depend on it, which cannot be raised directly. Several tests fill the whole menu
 * by raising at price 0, then look at the values at the end. The template supplies prices, levels
 * and dependencies, so these tests also guard the balance of the game.
 */
#include "core/prefs/custom_prefs.h"
#include "economy/upgrades/automatic_upgrades.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"

namespace {
class UpgradesTest : public testing::Test {
 protected:
  UpgradesTest() {
    manager_ = world_.Instantiate(*Asset<Template>("templates/economy/upgrades.json")).Get<UpgradeManager>();
  }
  UpgradeInfo& Get(UpgradeType type) { return *manager_->GetUpgradeInfo(type); }
  // Meant for menu upgrades only: an automatic one ignores UpgradeLevel, and the loop would not
  // end.
  void Fill(UpgradeType type) {
    while (Get(type).Level() < Get(type).MaxLevel()) Get(type).UpgradeLevel("soft", 0);
  }

  Services services_;
  World world_{services_};
  Ref<UpgradeManager> manager_;
};

TEST_F(UpgradesTest, TheFirstThrowsPayForALevelEachAndTheLastTakeWeeks) {
  constexpr float kCoinsOfAFirstThrow = 800;
  float purse = 0;
  for (int bought = 0; bought < 4; ++bought) {
    // The throws bring 800, 900, 1000 and 1100 coins, and what is left over stays in the purse.
    // After each throw the cheapest upgrade on sale must be affordable.
    purse += kCoinsOfAFirstThrow + 100 * static_cast<float>(bought);
    const auto& sold = manager_->MenuUpgradesOrder();
    auto& cheapest = Get(*std::ranges::min_element(sold, {}, [&](UpgradeType t) { return Get(t).CurrentPrice(); }));
    ASSERT_GE(purse, cheapest.CurrentPrice());
    purse -= cheapest.CurrentPrice();
    cheapest.UpgradeLevel("soft", cheapest.CurrentPrice());
  }
  for (const auto type : manager_->MenuUpgradesOrder()) {
    float before = 0;
    // Goes on from the levels bought above. No price may be lower than the one before, and when
    // the loop ends, before holds the price of the last level.
    for (; Get(type).Level() < Get(type).MaxLevel(); Get(type).UpgradeLevel("soft", 0)) {
      EXPECT_GE(Get(type).CurrentPrice(), before) << NameOf(type) << " " << Get(type).Level();
      before = Get(type).CurrentPrice();
    }
    EXPECT_GT(before, 400000) << NameOf(type);
  }
}

TEST_F(UpgradesTest, LevelsAreStoredAndEndAtTheLast) {
  std::string told;
  const auto heard =
      UpgradeManager::AnalyticUpgradeSend.Subscribe([&](UpgradeInfo& info, const std::string& how, float price) {
        told += fmt::format("{} {} {} {}", NameOf(info.Type()), info.Level(), how, price);
      });
  // Levels begin at 1, so this is level 2. Generation rises with it and is stored as well, yet
  // just the purchase itself is reported.
  Get(UpgradeType::BeatForce).UpgradeLevel("soft", 50);
  EXPECT_EQ(told, "BeatForce 2 soft 50");  // nothing of the automatic ones
  EXPECT_EQ(CustomPrefs::GetInt("BeatForce"), 2);
  EXPECT_EQ(CustomPrefs::GetInt("Generation"), 2);

  EXPECT_FALSE(manager_->IsAllUpgradesCompleted());
  for (const auto type : manager_->MenuUpgradesOrder()) Fill(type);
  EXPECT_TRUE(manager_->IsAllUpgradesCompleted());
  // At the last level, 50, a further raise has no effect. With nothing left to win, the random
  // reward is null, which callers have to expect.
  Get(UpgradeType::BeatForce).UpgradeLevel("soft", 1);
  EXPECT_EQ(Get(UpgradeType::BeatForce).Level(), 50);
  EXPECT_TRUE(manager_->IsAllUpgradesCompleted());
  EXPECT_EQ(manager_->GetRandomUpgradeReward(), nullptr);
  EXPECT_EQ(manager_->UpgradesCompletnessFactor(), 1);
}

TEST_F(UpgradesTest, EveryLevelMakesTheFlightBetter) {
  const auto* ground = manager_->Get<UpgradeCollision>(UpgradeType::GroundCollision);
  const std::map<UpgradeType, std::function<float()>> values = {
      {UpgradeType::BeatForce, [&] { return Get(UpgradeType::BeatForce).CurrentValue(); }},
      {UpgradeType::MaxVelocity, [&] { return Get(UpgradeType::MaxVelocity).CurrentValue(); }},
      {UpgradeType::GroundCollision, [&] { return ground->CurrentVelocityValue().CalculateCurvedFactor(0.4f); }},
      {UpgradeType::Ability, [&] { return Get(UpgradeType::MaxVelocityDecreaseTime).CurrentValue(); }}};
  for (const auto& [type, value] : values)
    for (float before = 0; Get(type).Level() < Get(type).MaxLevel(); Get(type).UpgradeLevel("soft", 0)) {
      EXPECT_GT(value(), before) << NameOf(type) << " " << Get(type).Level();
      before = value();
    }
  EXPECT_LT(values.at(UpgradeType::GroundCollision)(), 1);  // no flight without an end
}

TEST_F(UpgradesTest, AutomaticOnesFollowThoseTheyDependOn) {
  auto& road = *manager_->Get<UpgradeVelocityIncreasing>(UpgradeType::VelocityIncreasing);
  auto& fading = Get(UpgradeType::MaxVelocityDecreaseTime);
  EXPECT_EQ(road.MaxLevel(), 200);
  const float first = road.CurrentVelocityIncreasingValue().distanceMultiplier;
  // A direct raise leaves it at level 1; the raise of BeatForce below brings it to 2, even though
  // that one is free. The fading depends on others and stays where it was.
  road.UpgradeLevel("soft", 0);  // not for sale
  EXPECT_EQ(road.Level(), 1);

  Get(UpgradeType::BeatForce).UpgradeLevel("free", 0);
  EXPECT_EQ(road.Level(), 2);
  EXPECT_EQ(fading.Level(), 1);
  for (const auto type : manager_->MenuUpgradesOrder()) Fill(type);
  const float last = road.CurrentVelocityIncreasingValue().distanceMultiplier;
  EXPECT_GT(last, first);
  // The multiplier undoes the growth of the road: if distances came to count three times as much
  // as at level 1, it would be about a third.
  EXPECT_NEAR(road.DistanceNormalizeMultiplier(), first / last, 0.01f);  // the same throw counts the same
  EXPECT_EQ(fading.Level(), fading.MaxLevel());
  const auto& generation = manager_->Get<UpgradeGeneration>(UpgradeType::Generation)->CurrentGenerationValue();
  // The range must still run forwards at the highest level.
  EXPECT_LT(generation.startPositiveObstaclesGenerationDistance, generation.finishPositiveObstaclesGenerationDistance);
}

TEST_F(UpgradesTest, WonLevelsWaitUntilTheyAreTaken) {
  // A won level is only counted, under the same key the roulette pays into, until it is taken.
  // Taking the single one brings the count back to nothing.
  manager_->IncrementFreeUpgrade(UpgradeType::MaxVelocity);
  manager_->IncrementFreeUpgrade(UpgradeType::Generation);  // never shown, so never given
  EXPECT_TRUE(manager_->IsFreeUpgradeAvailable(UpgradeType::MaxVelocity));
  EXPECT_EQ(CustomPrefs::GetInt("free_upgrade_MaxVelocity"), 1);
  EXPECT_FALSE(manager_->IsFreeUpgradeAvailable(UpgradeType::Generation));
  manager_->DecrementFreeUpgrade(UpgradeType::MaxVelocity);
  EXPECT_FALSE(manager_->IsFreeUpgradeAvailable(UpgradeType::MaxVelocity));
}
}  // namespace
