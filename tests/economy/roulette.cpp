/*
 * Checks the wheel from the draw to the payment. A drawn prize is kept in preferences while the
 * wheel turns and is paid either at the end of the spin or, if the game stopped before, at the
 * next start. The tests cover which prizes may be drawn, that a kept one is paid a single time,
 * and that the text on the screen matches the gain.
 */
#include "economy/roulette/roulette_manager.h"

#include "core/game_events.h"
#include "core/util/localization_manager.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "ui/screens/roulette_screen.h"

namespace {
class RouletteTest : public testing::Test {
 protected:
  RouletteTest() {
    world_.Instantiate(*Asset<Template>("templates/managers/economy.json"));
    // A fixed seed makes the draws the same on each run.
    Random::Seed(5);
  }
  static void FillUpgrades() {
    const auto upgrades = UpgradeManager::Instance();
    for (const auto type : upgrades->MenuUpgradesOrder())
      for (auto* upgrade = upgrades->GetUpgradeInfo(type); upgrade->Level() < upgrade->MaxLevel();)
        upgrade->UpgradeLevel("soft", 0);
  }
  Services services_;
  World world_{services_};
};

TEST_F(RouletteTest, NeighboursDifferAndAFullUpgradeIsNoPrize) {
  const auto roulette = RouletteManager::Instance();
  auto previous = RouletteRewardType::None;
  std::map<RouletteRewardType, int> drawn;
  const auto draw = [&](int count) {
    drawn.clear();
    while (count-- > 0) {
      const auto type = roulette->GenerateCommonReward(previous).type;
      EXPECT_NE(type, previous);
      // Assigns previous and counts in one go, so the next draw must differ from this one. It also
      // carries over into the second series.
      ++drawn[previous = type];
    }
  };
  draw(500);
  // Read before the upgrades are filled, since from then on Upgrade drops out and fewer kinds
  // remain.
  EXPECT_EQ(drawn.size(), 7U);
  EXPECT_GT(drawn[RouletteRewardType::CoinsSmall], drawn[RouletteRewardType::CoinsJackpot]);
  FillUpgrades();
  draw(500);
  EXPECT_EQ(drawn[RouletteRewardType::Upgrade], 0);
}

// The game ended while the wheel was spinning.
TEST_F(RouletteTest, TheNextStartPaysAPrizeOnce) {
  using enum RouletteRewardType;
  const auto record = StatisticsManager::Instance();
  const auto isOwed = [] { return !CustomPrefs::GetString("roulette_prize").empty(); };
  // The kept prize must be gone before the coins change. Were it cleared afterwards, a stop in
  // between would pay it again at the next start.
  const auto paid = StatisticsManager::OnCoinsChanged.Subscribe(
      [&](float, bool) { EXPECT_FALSE(isOwed()) << "it could be paid twice"; });
  const auto upgrade = UpgradeManager::Instance()->MenuUpgradesOrder().front();
  for (const auto& prize :
       {RoulettePrize{.type = CoinsLarge, .amount = 700}, RoulettePrize{.type = GemsMedium, .amount = 9},
        RoulettePrize{.type = Upgrade, .upgrade = upgrade},
        RoulettePrize{.type = Booster, .booster = BoosterType::Shield}}) {
    RouletteManager::Instance()->KeepPrize(prize);
    EXPECT_TRUE(isOwed());
    // The second start must find nothing left: 700 coins, not 1400. An upgrade arrives as a free
    // level to be taken later, not as a raised one.
    for (int start = 0; start < 2; ++start) GameEvents::OnGamePreLoad.Raise();
  }
  EXPECT_EQ(record->Coins(), 700);
  EXPECT_EQ(record->Gems(), 9);
  EXPECT_EQ(CustomPrefs::GetInt("free_upgrade_" + NameOf(upgrade)), 1);
  EXPECT_EQ(BoostersInventory::Instance()->GetBoosterCount(BoosterType::Shield), 1);
}

// Whatever the wheel shows is what the player gets, at the end of the spin.
TEST_F(RouletteTest, TheSpinPaysWhatItSays) {
  const auto record = StatisticsManager::Instance();
  Node& canvas = world_.Instantiate(Template("canvas", R"({"name": "canvas", "components": [{"type": "Canvas"}]})"));
  for (int spin = 0; spin < 12; ++spin) {
    auto& screen =
        *world_.Instantiate(*Asset<Template>("templates/screens/roulette.json"), canvas).Get<RouletteScreen>();
    screen.Show("test");
    const float before = record->Coins() + record->Gems();
    // At 60 steps a second the wheel has turned for 5.5 seconds and nothing is paid yet; the
    // payment falls within the next ten steps.
    for (int i = 0; i < 330; ++i) world_.Step();
    EXPECT_EQ(record->Coins() + record->Gems(), before);
    for (int i = 0; i < 10; ++i) world_.Step();
    const std::string won = screen.GetNode().Find("won")->Get<Label>()->Text();
    const float gain = record->Coins() + record->Gems() - before;
    // A level leaves both balances alone. For the rest, the space after the number matters:
    // without it a gain of 70 would also match a text that begins with 700.
    if (won.ends_with("level up!"))
      EXPECT_EQ(gain, 0);
    else
      EXPECT_TRUE(won.starts_with(LocalizationManager::FormatNumber(gain) + " ")) << won << " for " << gain;
    screen.GetNode().Destroy();
    world_.Step();
  }
}
}  // namespace
