#include <condition_variable>
#include <thread>

#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "economy/bats/bit_service.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"
#include "gameplay/level/revive_service.h"
#include "services/ads/in_game_ab_test_data.h"
#include "services/analytics/analytics_sender_service.h"
#include "services/analytics/remote_config_service.h"
#include "tests/support/http_server.h"

namespace {
// The server of remote values: says what it is told to, and keeps silent until there is something to say.
class Peer {
 public:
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
  void Answer(const HttpServer::Connection& connection) {
    std::unique_lock lock(mutex_);
    lastRequest_ = connection.request;
    changed_.wait(lock, [this] { return !answer_.empty(); });
    connection.Send(answer_);
  }
  std::mutex mutex_;
  std::condition_variable changed_;
  std::string answer_, lastRequest_;
  HttpServer server_{[this](const auto& connection) { Answer(connection); }};
};

// One start of the whole program, from the bootstrap scene to the menu.
struct GameRun {
  Services services;
  World world{services};
  double secondsToMenu = 0;

  GameRun() {
    MainInstaller::InstallBindings(services);
    ServicesInstaller::InstallBindings(services);
    world.LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
    const double start = Clock::Main().UnscaledNow();
    StepUntil([] {
      const auto screens = GUIScreenManager::InstanceIfExist();
      const auto* menu = screens ? screens->ScreenByType(GUIScreenType::Menu) : nullptr;
      return menu && menu->IsShown();
    });
    secondsToMenu = Clock::Main().UnscaledNow() - start;
  }
  // The game's time runs faster than ours: the peer gets a moment for its answer.
  bool StepUntil(const std::function<bool()>& condition, double seconds = 100) {
    for (int i = 0; i < seconds * 60 && !condition(); ++i) {
      world.Step();
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return condition();
  }
  int Level() { return services.Get<InGameAbTestData>().AfterResultInterstitialLevel; }
};

class RemoteValuesTest : public testing::Test {
 protected:
  RemoteValuesTest() {
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    NetworkReachabilityHandler::Instance().isReachable = [this] { return isOnline_; };
    CustomPrefs::SetBool("is_hit_tutorial_finished", true);
    CustomPrefs::SetBool("first_launch_complete", true);
    auto settings =
        std::make_shared<RemoteConfigSettings>(*Asset<RemoteConfigSettings>("settings/RemoteConfigSettings.json"));
    settings->sourceAddress = peer_.Url();
    Asset<RemoteConfigSettings>::Provide("settings/RemoteConfigSettings.json", settings);
  }
  Peer peer_;
  bool isOnline_ = true;
};

TEST_F(RemoteValuesTest, ReachTheRunningGameAndHoldWithoutANetwork) {
  constexpr auto kValues = R"({{"AfterResultInterstitialLevel": "{}", "BitInfosConfig": "[]", "recommended_version": 7,
      "minimum_supported_version": "2.0", "ABTestName": "Speed", "ABGroupName": "B",
      "UpgradeConfigs": "[{{\"type\": 1, \"startPrice\": 5, \"finishPrice\": 5, \"startValue\": 1, \"finishValue\": 2}}]"}})";
  const auto check = [](GameRun& run, int level) {
    EXPECT_EQ(run.Level(), level);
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
    for (int i = 0; i < 299 * 60; ++i) Clock::Main().Advance();
    EXPECT_TRUE(run.StepUntil([&] { return run.Level() == 12; }, 10));
    EXPECT_NE(peer_.LastRequest().find("If-None-Match: first"), std::string::npos);
  }
  peer_.Say("");
  isOnline_ = false;
  GameRun offline;
  EXPECT_LT(offline.secondsToMenu, 2);
  check(offline, 12);
}

TEST_F(RemoteValuesTest, TroubleWithTheServerChangesNothing) {
  peer_.SayValues(R"({"AfterResultInterstitialLevel": "9"})", "first");
  EXPECT_EQ(GameRun().Level(), 9);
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
    EXPECT_EQ(run.Level(), 9) << answer;
  }
  peer_.Say("");
  {
    GameRun run;
    EXPECT_LT(run.secondsToMenu, 13);
    EXPECT_EQ(run.Level(), 9);
    peer_.SayValues(R"({"AfterResultInterstitialLevel": "7"})", "late");
    EXPECT_TRUE(run.StepUntil([&] { return run.Level() == 7; }, 20));
  }
  peer_.SayValues(R"({"AfterResultInterstitialLevel": "soon", "ReviveConfig": "{\"CountPerRun\": 1}",
      "UpgradeConfigs": "[{\"type\": 1, \"startValue\": 2000000000, \"finishValue\": 2000000000}]"})",
                  "second");
  GameRun run;
  EXPECT_EQ(run.Level(), 3) << "a value that makes no sense gives way to its default";
  EXPECT_EQ(run.services.Get<IReviveService>().GetPrice(), 10);
  EXPECT_LT(UpgradeManager::Instance()->GetUpgradeInfo(UpgradeType::BeatForce)->CurrentValue(), 10000);
}
}  // namespace
