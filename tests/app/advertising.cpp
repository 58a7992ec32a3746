#include <mutex>

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/ui/canvas.h"
#include "services/ads/advertising_editor_canvas.h"
#include "services/ads/max_settings.h"
#include "services/analytics/user_identifier_service.h"
#include "tests/support/game_run.h"
#include "tests/support/http_server.h"
#include "tests/support/play.h"

namespace {
ENUM(Trouble, None, Fails, Hangs)

// An ad server with one ad of each kind. It notes what it was told.
class AdServer {
 public:
  std::string Told(const std::string& what, const std::string& format, const std::string& key) {
    const std::lock_guard lock(mutex_);
    std::string told;
    for (const auto& [path, body] : requests_)
      if (path == what && body.value("format", "") == format) told += body.value(key, "?") + " ";
    return told;
  }
  nlohmann::json First(const std::string& what) {
    const std::lock_guard lock(mutex_);
    const auto found = std::ranges::find(requests_, what, &std::pair<std::string, nlohmann::json>::first);
    return found == requests_.end() ? nlohmann::json() : found->second;
  }
  std::atomic<Trouble> trouble = Trouble::None;  // of shows
  const std::string& Url() const { return server_.url; }

 private:
  void Answer(const HttpServer::Connection& connection) {
    const auto& text = connection.request;
    const auto path = text.substr(6, text.find(' ', 6) - 6);
    const auto body = nlohmann::json::parse(text.substr(text.find("\r\n\r\n")));
    {
      const std::lock_guard lock(mutex_);
      requests_.emplace_back(path, body);
    }
    if (path == "show" && trouble == Trouble::Hangs) return connection.WaitUntilClosed();
    if (path == "show" && trouble == Trouble::Fails)
      return connection.Send("HTTP/1.1 503 Busy\r\nContent-Length: 0\r\n\r\n");
    connection.Send(HttpServer::Ok(path == "start"  ? R"({"country_code": "DE"})"
                                   : path == "load" ? R"({"network_name": "net", "creative_id": "ad7", "revenue": 0.25,
                                                         "seconds": 3, "text": "Fresh fish!"})"
                                                    : "{}"));
  }
  std::mutex mutex_;
  std::vector<std::pair<std::string, nlohmann::json>> requests_;
  HttpServer server_{[this](const auto& connection) { Answer(connection); }};
};

// The whole program with an ad server.
class AdvertisingTest : public testing::Test {
 protected:
  AdvertisingTest() {
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    FinishLessons();
    CustomPrefs::SetInt("matches_count", 10);
    auto& settings = KxMaxSettings::Instance();
    settings.serverAddress = server_.Url();
    settings.SdkKey = "key";
    settings.BannerId = "b1";
    settings.InterstitialId = "i1";
    settings.RewardedId = "r1";
    run_.emplace();
  }
  CustomAdvertisingManager& Ads() { return run_->services.Get<CustomAdvertisingManager>(); }
  bool IsReady(AdModule module, const std::string& placement) {
    return run_->StepUntil([&] { return Ads().IsAdModuleByPlacementAvailable(module, placement); }, 30);
  }
  void AskForVideo() {
    answers_.clear();
    Ads().ShowVideo([this](bool isWatched) { answers_ += isWatched ? "reward " : "nothing "; }, "revive");
  }
  void StepFor(double seconds) {
    run_->StepUntil([] { return false; }, seconds);
  }
  Node& View() { return *AdvertisingEditorCanvas::Instance().GetNode().Find("full-screen"); }
  bool IsShown() {
    return run_->StepUntil([&] { return View().IsActive(); }, 4);
  }
  void Close() {
    auto& close = *View().Find("close")->Get<UiRect>();
    ASSERT_TRUE(close.GetNode().IsActiveInTree());
    const Vec2 pixel = View().GetInParents<Canvas>()->View() * close.GetNode().WorldPosition();
    Input::Point({PointerPhase::Down, pixel});
    Input::Point({PointerPhase::Up, pixel});
    StepFor(0.5);
  }
  // The game can be heard and goes on.
  void ExpectAlive() {
    EXPECT_FALSE(Ads().IsFullScreenAdShowing());
    AudioManager::Instance()->PlayAudioWithKey("button_press_3");
    EXPECT_TRUE(AudioManager::Instance()->IsPlaying("button_press_3"));
    EXPECT_FALSE(View().IsActive());
  }

  AdServer server_;
  std::optional<GameRun> run_;
  std::string answers_;
};

TEST_F(AdvertisingTest, AVideoPaysOnceAndOnlyWhenItWasSeenToItsEnd) {
  ASSERT_TRUE(IsReady(AdModule::RewardedVideo, "revive"));
  AskForVideo();
  ASSERT_TRUE(IsShown());
  EXPECT_TRUE(Ads().IsFullScreenAdShowing());
  EXPECT_FALSE(AudioManager::Instance()->IsPlaying("button_press_3"));
  StepFor(4);
  EXPECT_EQ(answers_, "");  // it waits for the player
  Close();
  EXPECT_EQ(answers_, "reward ");
  EXPECT_EQ(StatisticsManager::Instance()->FullScreenAdsShownInSessionCount, 1);
  EXPECT_EQ(StatisticsManager::Instance()->LastMatchWithRewarded, 10);
  ExpectAlive();

  ASSERT_TRUE(IsReady(AdModule::RewardedVideo, "revive"));  // the next one is loaded
  AskForVideo();
  ASSERT_TRUE(IsShown());
  Close();
  EXPECT_EQ(answers_, "nothing ");
  ExpectAlive();

  StepFor(1);
  EXPECT_EQ(server_.Told("event", "RewardedVideo", "event"), "displayed rewarded hidden displayed hidden ");
  EXPECT_EQ(server_.Told("show", "RewardedVideo", "placement"), "revive revive ");
  const auto start = server_.First("start");
  EXPECT_EQ(start["sdk_key"], "key");
  EXPECT_EQ(start["user"], run_->services.Get<IUserIdentifierService>().UserId());
}

TEST_F(AdvertisingTest, WhateverTheServerDoesTheGameGoesOn) {
  for (const auto trouble : {Trouble::Fails, Trouble::Hangs}) {
    server_.trouble = trouble;
    ASSERT_TRUE(IsReady(AdModule::RewardedVideo, "revive"));
    AskForVideo();
    EXPECT_TRUE(run_->StepUntil([&] { return !answers_.empty(); }, 6)) << NameOf(trouble);
    StepFor(3);
    EXPECT_EQ(answers_, "nothing ") << NameOf(trouble);
    ExpectAlive();

    ASSERT_TRUE(IsReady(AdModule::Interstitial, "Default"));
    bool goesOn = false;
    Ads().ShowInterstitial("Default", [&] { goesOn = true; });
    EXPECT_TRUE(run_->StepUntil([&] { return goesOn; }, 6)) << NameOf(trouble);
    ExpectAlive();
  }
  NetworkReachabilityHandler::Instance().isReachable = [] { return false; };
  AskForVideo();
  EXPECT_EQ(answers_, "nothing ");
  EXPECT_TRUE(GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::NoInternet));
}

TEST_F(AdvertisingTest, InterstitialsKeepTheirPace) {
  const auto isAllowed = [&] { return Ads().IsAdModuleByPlacementAvailable(AdModule::Interstitial, "AfterResult"); };
  ASSERT_TRUE(IsReady(AdModule::Interstitial, "AfterResult"));
  int count = 0;
  Ads().ShowInterstitial("AfterResult", [&] { ++count; });
  ASSERT_TRUE(IsShown());
  EXPECT_EQ(count, 0);
  Close();
  EXPECT_EQ(count, 1);
  EXPECT_EQ(StatisticsManager::Instance()->LastMatchWithInterstitial, 10);
  ExpectAlive();
  ASSERT_TRUE(IsReady(AdModule::Interstitial, "Default"));
  StepFor(50);
  EXPECT_FALSE(isAllowed());
  StepFor(12);
  EXPECT_TRUE(isAllowed());
}
}  // namespace
