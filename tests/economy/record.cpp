/*
 * Checks the player's saved numbers: how damaged ones are repaired, how balances and spent totals
 * move, and how visited places are remembered. Values pass through preferences in both directions,
 * written before the manager starts to see them mended, or read afterwards to see them stored.
 * Each test builds its own Services first and then a World on top of them.
 */
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

namespace {
TEST(Record, ImpossibleNumbersAreMendedAtTheStart) {
  constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();
  // Each row is key, stored value and value after the start. NaN and negative amounts become 0 and
  // anything above 1e9 is cut to 1e9, but max_distance_position may be negative and keeps its -5.
  const std::tuple<const char*, float, float> reals[] = {{"coins_count", kNaN, 0},
                                                         {"gems_count", -50, 0},
                                                         {"total_spend_coins", 1e38f, 1e9f},
                                                         {"max_distance", 1234, 1234},
                                                         {"distance", -1, 0},
                                                         {"minutes_in_game", kNaN, 0},
                                                         {"seconds_in_game", 3e9f, 1e9f},
                                                         {"max_distance_position", -5, -5}};
  for (const auto& [key, stored, sound] : reals) CustomPrefs::SetFloat(key, stored);
  CustomPrefs::SetInt("matches_count", std::numeric_limits<int>::max());
  CustomPrefs::SetInt("sessions_count", -3);

  // The numbers must be in the preferences before the manager is added, because it mends them as
  // it starts.
  Services services;
  World world{services};
  const auto& record = world.Root().AddChild("record").Add<StatisticsManager>();
  for (const auto& [key, stored, sound] : reals) EXPECT_EQ(CustomPrefs::GetFloat(key), sound) << key;
  EXPECT_EQ(record.MatchesCount(), 1'000'000'000);
  EXPECT_EQ(record.SessionsCount(), 0);
  EXPECT_EQ(record.CoinsString(), "0");
}

TEST(Record, OnlyPositiveAmountsMoveABalance) {
  using Change = void (StatisticsManager::*)(float, const std::string&, const std::string&);
  struct Step {
    Change change;
    float amount, coins, gems, spentCoins, spentGems;
  };
  constexpr Change kAddCoins = &StatisticsManager::AddCoins, kSpendCoins = &StatisticsManager::DecreaseCoins,
                   kAddGems = &StatisticsManager::AddGems, kSpendGems = &StatisticsManager::DecreaseGems;
  Services services;
  const World world(services);
  const auto record = StatisticsManager::Instance();
  int step = 0;
  // Each row gives a change and the four totals expected after it, so the rows build on each other
  // and their order matters. Coins go 100, 70, 50 while the spent total goes 0, 30, 50; a negative
  // amount changes nothing, neither as income nor as spending.
  for (const auto& [change, amount, coins, gems, spentCoins, spentGems] :
       {Step{kAddCoins, 100, 100, 0, 0, 0}, Step{kAddCoins, -5, 100, 0, 0, 0}, Step{kSpendCoins, -5, 100, 0, 0, 0},
        Step{kSpendCoins, 30, 70, 0, 30, 0}, Step{kAddGems, 9, 70, 9, 30, 0}, Step{kAddGems, -5, 70, 9, 30, 0},
        Step{kSpendGems, -5, 70, 9, 30, 0}, Step{kSpendGems, 4, 70, 5, 30, 4}, Step{kSpendCoins, 20, 50, 5, 50, 4}}) {
    (*record.*change)(amount, "item", "category");
    EXPECT_EQ(std::tuple(record->Coins(), record->Gems(), record->SpendCoins.Get(), record->SpendGems.Get()),
              std::tuple(coins, gems, spentCoins, spentGems))
        << "after step " << ++step;
  }
}

TEST(Record, RemembersThePlacesSeen) {
  Services services;
  const World world(services);
  const auto record = StatisticsManager::Instance();
  // The keys do not all follow the names of the places: TundraLocation is stored as forest and
  // ColonyLocation as village. Changing a key would lose what players have already unlocked.
  for (const auto& [place, key] : {std::pair{BackgroundType::IceArcticLocation, "is_ice_location_unlocked"},
                                   std::pair{BackgroundType::TundraLocation, "is_forest_location_unlocked"},
                                   std::pair{BackgroundType::MarioLocation, "is_mario_location_unlocked"},
                                   std::pair{BackgroundType::ColonyLocation, "is_village_location_unlocked"}}) {
    EXPECT_FALSE(record->IsBackgroundUnlockedByType(place));
    record->SetBackgroundUnlockedByType(place, true);
    EXPECT_TRUE(record->IsBackgroundUnlockedByType(place));
    EXPECT_TRUE(CustomPrefs::GetBool(key));
  }
  // Cosmos is not among the remembered places, so setting it is ignored and it stays locked.
  record->SetBackgroundUnlockedByType(BackgroundType::Cosmos, true);
  EXPECT_FALSE(record->IsBackgroundUnlockedByType(BackgroundType::Cosmos));
}
}  // namespace
