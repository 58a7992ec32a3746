/*
 * Checks how GameManager pauses and scales time, reports memory warnings, absences and new
 * versions, and is found through StaticContainer; the last test covers helpers for numbers. Each
 * test of the manager adds it to an otherwise empty world and steps the world to let its start
 * run. Listeners for what the start itself reports have to subscribe before that. Time comes from
 * the shared Clock, whose functions a test can replace.
 */
#include "gameplay/game_manager.h"

#include "core/platform/build_version.h"
#include "core/platform/intent_service.h"
#include "core/platform/memory_warning_manager.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/common_utility.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"

namespace {
class GameManagerTest : public testing::Test {
 protected:
  // Only adds the component. The work of its start is done in the steps that follow.
  GameManager& Make() { return world_.Root().AddChild("GameManager").Add<GameManager>(); }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  Services services_;
  // Declared after the services it refers to, so that it is destroyed before them.
  World world_{services_};
};

TEST_F(GameManagerTest, IsPausedWhileAnybodyHoldsIt) {
  auto& manager = Make();
  // The service serves only as a second component that can hold the pause.
  Component &a = world_.Root().AddChild("a").Add<IntentService>(), &b = manager;
  std::vector<bool> told;
  const auto heard = GameManager::OnGamePause.Subscribe([&](bool paused) { told.push_back(paused); });
  Steps(3);
  manager.ChangeTimeScale(0.3f);
  manager.PauseGame(true, &a);
  // Holders count, not calls: `a` asks twice and is gone after one release, so from then on only
  // `b` keeps the game paused.
  manager.PauseGame(true, &a);
  manager.PauseGame(true, &b);
  manager.PauseGame(false, &a);
  EXPECT_TRUE(manager.IsGamePaused());
  // A pause slows time to 0.05 and doesn't stop it. The 0.3 asked for earlier has no effect as
  // long as it lasts.
  EXPECT_FLOAT_EQ(Clock::Main().Scale(), 0.05f);

  // The change runs its course during the pause without showing: the scale stays 0.05 for all six
  // steps, and the finished 0.5 appears when the last holder lets go.
  manager.ChangeTimeScale(1, 0.5f, 0.1f);  // eases on below the pause
  Steps(6);
  EXPECT_FLOAT_EQ(Clock::Main().Scale(), 0.05f);
  manager.PauseGame(false, &b);
  // A release without a hold does nothing, and listeners hear only real changes: one true and one
  // false for six calls.
  manager.PauseGame(false, &b);
  EXPECT_FLOAT_EQ(Clock::Main().Scale(), 0.5f);
  EXPECT_EQ(told, (std::vector{true, false}));
}

TEST_F(GameManagerTest, TellsWhenMemoryIsShort) {
  Make();
  int told = 0;
  const auto heard = GameManager::OnGameMemoryWarning.Subscribe([&] { ++told; });
  KxMemoryWarningManager::MemoryWarningCallback();
  EXPECT_EQ(told, 1);
}

TEST_F(GameManagerTest, TellsHowLongThePlayerWasAway) {
  using namespace std::chrono;
  // Fifteen minutes before the clocks go forward by an hour.
  auto now = Clock::Calendar(sys_days(year(2026) / 3 / 29) + minutes(45));
  // Captured by reference, so moving `now` moves the game's clock.
  Clock::Main().utcNow = [&] { return now; };
  // The offset grows from one hour to two at 01:00 UTC. The absence lasts from 00:45 to 01:15 UTC,
  // which is 01:45 to 03:15 on a local clock. Local times would give 90 minutes, and the test
  // expects the true 1800 seconds.
  Clock::Main().utcOffset = [](Clock::Calendar at) {
    return hours(at < sys_days(year(2026) / 3 / 29) + hours(1) ? 1 : 2);
  };
  std::vector<std::tuple<bool, bool, double>> told;
  const auto heard = GameManager::OnGameSuspend.Subscribe([&](bool isEntered, bool isStart, const TimeSpan& interval) {
    told.emplace_back(isEntered, isStart, SecondsOf(interval));
  });
  Make();
  Steps(3);
  IntentService::OnApplicationEnteredBackground.Raise(true);
  now += minutes(30);
  IntentService::OnApplicationEnteredBackground.Raise(false);
  // The return isn't among them yet: it is reported in the next step, while the start and the way
  // into the background already are.
  EXPECT_EQ(told.size(), 2u);
  Steps(1);
  // A clock that jumps back must not produce a negative interval. Going into the background
  // reports 0.
  now -= hours(5);  // set back by hand
  IntentService::OnApplicationEnteredBackground.Raise(true);
  EXPECT_EQ(told, (decltype(told){{false, true, 0}, {true, false, 0}, {false, false, 1800}, {true, false, 0}}));
}

TEST_F(GameManagerTest, TellsOfANewVersionAndAsksOnceForTechData) {
  int changes = 0, requests = 0;
  const auto heard = GameManager::OnApplicationVersionChanged.Subscribe([&] { ++changes; });
  const auto asked = GameManager::SendTechDataRequested.Subscribe([&] { ++requests; });
  // A stored version that differs from the current one is what makes the start report a change.
  CustomPrefs::SetString("application_version", "0.9");
  // A listener that throws must not stop the start: everything checked below still has to happen.
  const auto broken = GameManager::OnGamePreLoad.Subscribe([] { throw std::runtime_error("a listener fails"); });
  Make();
  Steps(3);
  EXPECT_EQ(std::pair(changes, requests), std::pair(1, 1));
  EXPECT_EQ(CustomPrefs::GetString("application_version"), kBuildVersion);
  EXPECT_TRUE(CustomPrefs::GetBool("first_launch_complete"));
  EXPECT_EQ(StatisticsManager::Instance()->SessionsCount(), 1);
}

TEST_F(GameManagerTest, IsFoundWithoutTheScene) {
  auto& manager = Make();
  Steps(2);
  const auto found = StaticContainer::Get<IGameManager>(StaticType::GameManager);
  ASSERT_EQ(found, &manager);
  StatisticsManager::Instance()->MaxDistance = 12.7f;
  // The old league is there to show that the manager overwrites a value it finds instead of
  // keeping it.
  nlohmann::ordered_json data{{"league", "old"}};
  found->GetGlobalParameters(data);
  // The distance is cut to whole metres, 12.7 to 12, not rounded.
  EXPECT_EQ(data["best_distance"], 12);
  EXPECT_EQ(data["league"], "not_loaded");
  // Asking for an interface the object doesn't have gives null, even under the right key.
  EXPECT_FALSE(StaticContainer::Get<ICheatController>(StaticType::GameManager));
  std::string told;
  const auto remember = [&](Message message, StaticType type) { told += NameOf(message) + " " + NameOf(type) + "; "; };
  const auto itself = manager.OnMessage.Subscribe(remember);
  const auto container = StaticContainer::OnMessage.Subscribe(remember);
  manager.GetNode().Destroy();
  // Checked before the next step: the manager can't be found any more as soon as its node is
  // destroyed.
  EXPECT_FALSE(StaticContainer::Get<IGameManager>(StaticType::GameManager));
  world_.Step();
  EXPECT_EQ(told, "DestroyStatic GameManager; StaticInicialized GameManager; ");
}

// The roots come in rising order even if a is negative. With a = 0 the equation is linear: 2x - 4
// = 0 gives 2 for both. Without a solution both are set to -1.
TEST(CommonUtility, SolvesAndRounds) {
  struct Case {
    float a, b, c;
    bool solved;
    float minRoot, maxRoot;
  };
  for (const auto& [a, b, c, solved, minRoot, maxRoot] :
       {Case{1, 0, -4, true, -2, 2}, Case{-1, 0, 4, true, -2, 2}, Case{1, 0, 4, false, -1, -1},
        Case{0, 2, -4, true, 2, 2}, Case{0, 0, 1, false, -1, -1}}) {
    float low = 0, high = 0;
    EXPECT_EQ(CommonUtility::SolveQuadraticEquation(a, b, c, low, high), solved);
    EXPECT_EQ(std::pair(low, high), std::pair(minRoot, maxRoot));
  }
  EXPECT_EQ(CommonUtility::RoundToValue(10.f, 5.f), 10);
  // Rounds up to the next multiple, not to the nearest: 10.1 becomes 15 and -7 becomes -5, while
  // 10 stays.
  EXPECT_EQ(CommonUtility::RoundToValue(10.1f, 5.f), 15);
  EXPECT_EQ(CommonUtility::RoundToValue(-7, 5), -5);
  // Doesn't clamp: 25 lies 1.5 times the way from 10 to 20, which gives 150.
  EXPECT_EQ(CommonUtility::Remap(25, 10, 20, 0, 100), 150);
}
}  // namespace
