/*
 * Starts the game against a server of remote values and checks which values it ends up with and
 * how long the menu takes. Peer holds one answer for all requests, and an empty one makes them
 * wait. The fixture puts the server's address into a copy of the settings before any GameRun is
 * made. Values outlive a run, so a later GameRun in the same test starts with what an earlier one
 * received.
 */
#include <condition_variable>

#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/bats/bit_service.h"
#include "economy/upgrades/upgrade_manager.h"
#include "gameplay/level/revive_service.h"
#include "services/analytics/analytics_sender_service.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/game_run.h"
#include "tests/support/http_server.h"

namespace {
// The server of remote values: says what it is told to, and keeps silent until there is something to say.
class Peer {
 public:
  // A request may still be waiting for an answer. Saying anything wakes it, so the server can shut
  // down.
  ~Peer() { Say("the end"); }
  void Say(const std::string& answer) {
    const std::lock_guard lock(mutex_);
    answer_ = answer;
    changed_.notify_all();
  }
  void SayValues(const std::string& json, const std::string& etag) {
    Say(HttpServer::Ok(json, "ETag: " + etag + "\r\n"));
  }
  std::string LastRequest() {
    const std::lock_guard lock(mutex_);
    return lastRequest_;
  }
  const std::string& Url() const { return server_.url; }

 private:
  // The request is noted before the wait, so it can be read while unanswered. Waiting gives up the
  // lock, which lets Say in, and the answer sent is the one set last.
  void Answer(const HttpServer::Connection& connection) {
    std::unique_lock lock(mutex_);
    lastRequest_ = connection.request;
    changed_.wait(lock, [this] { return !answer_.empty(); });
    connection.Send(answer_);
  }
  std::mutex mutex_;
  std::condition_variable changed_;
  std::string answer_, lastRequest_;
  // Declared last, so it starts after the mutex and texts it uses and ends before them.
  HttpServer server_{[this](const auto& connection) { Answer(connection); }};
};

// Taking the run as const allows a temporary such as GameRun(), and the cast is needed to ask its
// services.
int Level(const GameRun& run) {
  return const_cast<Services&>(run.services).Get<InGameAbTestData>().AfterResultInterstitialLevel;
}

class RemoteValuesTest : public testing::Test {
 protected:
  RemoteValuesTest() {
    // Ties real time to the game's clock, so a test can let minutes pass by stepping.
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    NetworkReachabilityHandler::Instance().isReachable = [this] { return isOnline_; };
    CustomPrefs::SetBool("is_hit_tutorial_finished", true);
    CustomPrefs::SetBool("first_launch_complete", true);
    // The address is changed in a copy, which then takes the asset's place, so the loaded settings
    // stay as they were.
    auto settings =
        std::make_shared<RemoteConfigSettings>(*Asset<RemoteConfigSettings>("settings/RemoteConfigSettings.json"));
    settings->sourceAddress = peer_.Url();
    Asset<RemoteConfigSettings>::Provide("settings/RemoteConfigSettings.json", settings);
  }
  Peer peer_;
  bool isOnline_ = true;
};

TEST_F(RemoteValuesTest, ReachTheRunningGameAndHoldWithoutANetwork) {
  // Doubled braces come out of the formatting as single ones; the only gap to fill is the level.
  constexpr auto kValues = R"({{"AfterResultInterstitialLevel": "{}", "BitInfosConfig": "[]", "recommended_version": 7,
      "minimum_supported_version": "2.0", "ABTestName": "Speed", "ABGroupName": "B",
      "UpgradeConfigs": "[{{\"type\": 1, \"startPrice\": 5, \"finishPrice\": 5, \"startValue\": 1, \"finishValue\": 2}}]"}})";
  const auto check = [](GameRun& run, int level) {
    EXPECT_EQ(Level(run), level);
    // The upgrade was sent with values from 1 to 2, so more than 2 would mean that the game's own
    // table is still in use.
    EXPECT_LE(UpgradeManager::Instance()->GetUpgradeInfo(UpgradeType::BeatForce)->CurrentValue(), 2);
    EXPECT_FALSE(run.services.Get<IBitService>().IsBoosterAvailable(BitBoosterType::BitForce));
    EXPECT_EQ(run.services.Get<RemoteConfigService>().CheckVersion(), CurrentUpdateType::Invalid);
    AnalyticsParameters parameters;
    run.services.Get<IGlobalParametersCollector>().CollectParameters(parameters);
    EXPECT_EQ(parameters["ab_group"], "Speed:B");
  };
  peer_.SayValues(fmt::format(kValues, 9), "first");
  {
    GameRun run;
    EXPECT_LT(run.secondsToMenu, 8);
    check(run, 9);
    peer_.SayValues(fmt::format(kValues, 12), "second");
    // Lets 17940 steps of the clock go by first; the new value then has to arrive within the next
    // ten seconds.
    for (int i = 0; i < 299 * 60; ++i) Clock::Main().Advance();
    EXPECT_TRUE(run.StepUntil([&] { return Level(run) == 12; }, 10));
    // The tag of the first answer comes back with the later request, so the server could say that
    // nothing has changed.
    EXPECT_NE(peer_.LastRequest().find("If-None-Match: first"), std::string::npos);
  }
  // Silent server and no network together: the menu may not wait for an answer, and the last
  // values, with level 12, must come from storage.
  peer_.Say("");
  isOnline_ = false;
  GameRun offline;
  EXPECT_LT(offline.secondsToMenu, 2);
  check(offline, 12);
}

TEST_F(RemoteValuesTest, TroubleWithTheServerChangesNothing) {
  peer_.SayValues(R"({"AfterResultInterstitialLevel": "9"})", "first");
  // This run exists only to store 9, which all the troubled runs below have to keep.
  EXPECT_EQ(Level(GameRun()), 9);
  // In order: an error status, text that is no JSON, JSON that is no object, and a body that
  // promises 99 bytes but ends after 7.
  const std::tuple<std::string, double> answers[] = {
      {"HTTP/1.1 500 Broken\r\nContent-Length: 2\r\n\r\n{}", 8},
      {HttpServer::Ok("nonsense"), 8},
      {HttpServer::Ok("[1, 2]"), 8},
      {"HTTP/1.1 200 OK\r\nContent-Length: 99\r\n\r\n{\"After", 8},
  };
  for (const auto& [answer, limit] : answers) {
    peer_.Say(answer);
    GameRun run;
    EXPECT_LT(run.secondsToMenu, limit) << answer;
    EXPECT_EQ(Level(run), 9) << answer;
  }
  peer_.Say("");
  {
    // With a silent server the menu opens after the waiting is given up, still with 9. An answer
    // that comes later is taken over by the running game.
    GameRun run;
    EXPECT_LT(run.secondsToMenu, 13);
    EXPECT_EQ(Level(run), 9);
    peer_.SayValues(R"({"AfterResultInterstitialLevel": "7"})", "late");
    EXPECT_TRUE(run.StepUntil([&] { return Level(run) == 7; }, 20));
  }
  peer_.SayValues(R"({"AfterResultInterstitialLevel": "soon", "ReviveConfig": "{\"CountPerRun\": 1}",
      "UpgradeConfigs": "[{\"type\": 1, \"startValue\": 2000000000, \"finishValue\": 2000000000}]"})",
                  "second");
  GameRun run;
  // The result is 3 and not the stored 7: a bad value from the server doesn't fall back on the
  // previous one.
  EXPECT_EQ(Level(run), 3) << "a value that makes no sense gives way to its default";
  // The revive settings came without a price, so the missing field keeps its default of 10.
  EXPECT_EQ(run.services.Get<IReviveService>().GetPrice(), 10);
  // Two thousand million was sent, so the value has to be limited on its way in.
  EXPECT_LT(UpgradeManager::Instance()->GetUpgradeInfo(UpgradeType::BeatForce)->CurrentValue(), 10000);
}
}  // namespace
