/*
 * Tests ads in the whole program against a small HTTP server that plays the ad network. The
 * fixture's constructor prepares clock, network, saved values and ad settings, and SetUp starts
 * the game after that. The tests ask the advertising manager for ads, step the game's time, tap
 * through the input and compare the answers with what the server was told. Two tests need no such
 * server: one watches the game's own show, the other checks how the pace of interstitials is
 * chosen.
 */
#include <mutex>

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/screen_events.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/ads/ad_data_overrides.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/record/statistics_manager.h"
#include "engine/ui/canvas.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "services/ads/advertising_editor_canvas.h"
#include "services/ads/max_settings.h"
#include "services/analytics/apps_flyer_service.h"
#include "services/analytics/user_identifier_service.h"
#include "tests/support/game_run.h"
#include "tests/support/http_server.h"
#include "tests/support/play.h"

namespace {
ENUM(Trouble, None, Fails, Hangs)

// An ad server with one ad of each kind. It notes what it was told.
class AdServer {
 public:
  // Joins one key's values from the requests of a kind and format, in order of arrival, with a
  // space after each. Two shows for "revive" give "revive revive ", and a request without the key
  // adds "? ". Start requests have no format and are found with an empty one.
  std::string Told(const std::string& what, const std::string& format, const std::string& key) {
    const std::lock_guard lock(mutex_);
    std::string told;
    for (const auto& [path, body] : requests_)
      if (path == what && body.value("format", "") == format) told += body.value(key, "?") + " ";
    return told;
  }
  // Gives null JSON if there was no such request.
  nlohmann::json First(const std::string& what) {
    const std::lock_guard lock(mutex_);
    const auto found = std::ranges::find(requests_, what, &std::pair<std::string, nlohmann::json>::first);
    return found == requests_.end() ? nlohmann::json() : found->second;
  }
  // Atomic, because a test sets it while the server may be answering.
  std::atomic<Trouble> trouble = Trouble::None;  // of shows
  std::map<std::string, int> refusals;           // how many of the first requests are, by "start" or a format
  std::string ad = R"({"network_name": "net", "creative_id": "ad7", "revenue": 0.25, "seconds": 3,
                       "text": "Fresh fish!"})";
  const std::string& Url() const { return server_.url; }

 private:
  void Answer(const HttpServer::Connection& connection) {
    const auto& text = connection.request;
    // In "POST /load HTTP/1.1" the name begins at index 6 and ends before the next space: "load".
    const auto path = text.substr(6, text.find(' ', 6) - 6);
    // The text still begins with the blank line, which the parser skips as whitespace.
    const auto body = nlohmann::json::parse(text.substr(text.find("\r\n\r\n")));
    bool isRefused = false;
    {
      // Held for this block only: a show that hangs would otherwise keep the lock, and Told and
      // First would wait for it.
      const std::lock_guard lock(mutex_);
      requests_.emplace_back(path, body);
      // Compared before it is lowered: with 3, three requests are refused and the fourth passes. A
      // missing entry starts at 0 and refuses nothing. Events are neither refused nor counted.
      isRefused = path != "event" && refusals[path == "start" ? path : body.value("format", "")]-- > 0;
    }
    if (isRefused) return connection.Send("HTTP/1.1 503 Busy\r\nContent-Length: 0\r\n\r\n");
    if (path == "show" && trouble == Trouble::Hangs) return connection.WaitUntilClosed();
    if (path == "show" && trouble == Trouble::Fails)
      return connection.Send("HTTP/1.1 503 Busy\r\nContent-Length: 0\r\n\r\n");
    connection.Send(HttpServer::Ok(path == "start" ? R"({"country_code": "DE"})" : path == "load" ? ad : "{}"));
  }
  std::mutex mutex_;
  std::vector<std::pair<std::string, nlohmann::json>> requests_;
  // Declared last, so that it starts after the members its callback uses and is gone before them.
  HttpServer server_{[this](const auto& connection) { Answer(connection); }};
};

// The whole program with an ad server.
class AdvertisingTest : public testing::Test {
 protected:
  AdvertisingTest() {
    // Real time follows the game's clock, so the tests can step through long waits without
    // spending them.
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    FinishLessons();
    // The tests find this 10 again as the match of the last video and the last interstitial.
    CustomPrefs::SetInt("matches_count", 10);
    auto& settings = KxMaxSettings::Instance();
    settings.serverAddress = server_.Url();
    settings.SdkKey = "key";
    settings.BannerId = "b1";
    settings.InterstitialId = "i1";
    settings.RewardedId = "r1";
  }
  // Starts the game here and not in the constructor, so that a derived fixture can still change
  // the server's behaviour first.
  void SetUp() override { run_.emplace(); }
  CustomAdvertisingManager& Ads() { return run_->services.Get<CustomAdvertisingManager>(); }
  // Loading takes game time, so this steps until the ad may be shown, for 30 seconds at most.
  bool IsReady(AdModule module, const std::string& placement) {
    return run_->StepUntil([&] { return Ads().IsAdModuleByPlacementAvailable(module, placement); }, 30);
  }
  void AskForVideo() {
    // Answers are appended, so a callback that came twice would show as "reward reward ".
    answers_.clear();
    Ads().ShowVideo([this](bool isWatched) { answers_ += isWatched ? "reward " : "nothing "; }, "revive");
  }
  // The condition never holds, so the full time passes.
  void StepFor(double seconds) {
    run_->StepUntil([] { return false; }, seconds);
  }
  Node& View() { return *AdvertisingEditorCanvas::Instance().GetNode().Find("full-screen"); }
  bool IsShown() {
    return run_->StepUntil([&] { return View().IsActive(); }, 4);
  }
  // Taps like a player: the canvas turns the button's place into a pixel, where a press and a
  // release follow. The half second gives the game time to react.
  void Close() {
    auto& close = *View().Find("close")->Get<UiRect>();
    ASSERT_TRUE(close.GetNode().IsActiveInTree());
    const Vec2 pixel = View().GetInParents<Canvas>()->View() * close.GetNode().WorldPosition();
    Input::Point({PointerPhase::Down, pixel});
    Input::Point({PointerPhase::Up, pixel});
    StepFor(0.5);
  }
  // Starts a match, waits for the kick and makes it. A failed ASSERT leaves this function but not
  // the test, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
  void Fly() {
    const auto isIn = [](LevelState state) {
      return [state] { return LevelsManager::Instance()->CurrentLevel()->CurrentLevelState() == state; };
    };
    GameManager::Instance()->StartGame(true);
    ASSERT_TRUE(run_->StepUntil(isIn(LevelState::WaitingKick)));
    EXPECT_FALSE(Ads().IsBannerShowing());
    ASSERT_TRUE(run_->StepUntil([] {
      const auto* penguin = LevelsManager::Instance()->CurrentLevel()->CurrentFlyingCharacter();
      const float y = penguin->CalculateYPositionInMomentOfFallingDown(0.1f);
      // The kick is due when the predicted height is below 340 and the penguin is still above it.
      return y < 340 && penguin->GetNode().WorldPosition().y > y;
    }));
    GameScreenEvents::OnMainButtonClicked.Raise();
    ASSERT_TRUE(run_->StepUntil(isIn(LevelState::Flying), 3));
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
  // The ad lasts 3 seconds, so it is over by now, and still no answer may come before the tap on
  // close.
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
  // Closed as soon as it is seen, long before its 3 seconds are over.
  Close();
  EXPECT_EQ(answers_, "nothing ");
  ExpectAlive();

  // Gives the last events time to reach the server.
  StepFor(1);
  // The first video accounts for "displayed rewarded hidden"; the second, closed early, has no
  // "rewarded".
  EXPECT_EQ(server_.Told("event", "RewardedVideo", "event"), "displayed rewarded hidden displayed hidden ");
  EXPECT_EQ(server_.Told("show", "RewardedVideo", "placement"), "revive revive ");
  const auto start = server_.First("start");
  EXPECT_EQ(start["sdk_key"], "key");
  EXPECT_EQ(start["user"], run_->services.Get<IUserIdentifierService>().UserId());
}

// Shows a video and an interstitial while the server refuses shows, and again while it leaves them
// without an answer. The game has to go on within 6 seconds in both cases.
TEST_F(AdvertisingTest, WhateverTheServerDoesTheGameGoesOn) {
  for (const auto trouble : {Trouble::Fails, Trouble::Hangs}) {
    server_.trouble = trouble;
    ASSERT_TRUE(IsReady(AdModule::RewardedVideo, "revive"));
    AskForVideo();
    EXPECT_TRUE(run_->StepUntil([&] { return !answers_.empty(); }, 6)) << NameOf(trouble);
    // Waits on after the answer, since a late second one would be appended and fail the
    // comparison.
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
  // Offline the answer comes during the call itself, so no step is needed before the check.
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
  // An ad for "Default" is ready before the wait begins, so a refusal after 50 more seconds comes
  // from the pause between ads and not from loading. Another 12 seconds end that pause for
  // "AfterResult".
  ASSERT_TRUE(IsReady(AdModule::Interstitial, "Default"));
  StepFor(50);
  EXPECT_FALSE(isAllowed());
  StepFor(12);
  EXPECT_TRUE(isAllowed());
}

// The banner is there in flight, leaves for a pause, comes back after it and goes when the level
// restarts.
TEST_F(AdvertisingTest, ABannerAccompaniesTheFlight) {
  auto& ads = Ads();
  ASSERT_NO_FATAL_FAILURE(Fly());
  EXPECT_TRUE(ads.IsBannerShowing());
  GameManager::Instance()->PauseGame(true, GameManager::Instance().Get());
  EXPECT_FALSE(ads.IsBannerShowing());
  GameManager::Instance()->PauseGame(false, GameManager::Instance().Get());
  EXPECT_TRUE(ads.IsBannerShowing());
  LevelsManager::Instance()->CurrentLevel()->RestartLevel();
  EXPECT_FALSE(ads.IsBannerShowing());
  StepFor(1);
  // Told once, although the banner was seen again after the pause.
  EXPECT_EQ(server_.Told("event", "Banner", "event"), "displayed ");
}

// The computer may be online, or the server at work, only later.
class LateAdvertisingTest : public AdvertisingTest {
 protected:
  LateAdvertisingTest() {
    // Three starts and the first load of a banner are refused before the server gives in.
    server_.refusals = {{"start", 3}, {"Banner", 1}};
    // This ad names no revenue, and its text is far too long and asks for a huge size.
    server_.ad = nlohmann::json{{"creative_id", "ad7"}, {"text", std::string(500, 'W') + " <size=900>fish"}}.dump();
  }
};
TEST_F(LateAdvertisingTest, AdsComeAllTheSame) {
  // The refused starts must not hold up the way to the menu.
  EXPECT_LT(run_->secondsToMenu, 15);
  ASSERT_TRUE(IsReady(AdModule::RewardedVideo, "revive"));
  // Three refused starts and the one that was accepted.
  EXPECT_EQ(server_.Told("start", "", "sdk_key"), "key key key key ");
  // The banner is asked for again after its one refusal.
  ASSERT_TRUE(run_->StepUntil([&] { return server_.Told("load", "Banner", "ad_unit") == "b1 b1 "; }, 10));
  StepFor(1);
  ASSERT_NO_FATAL_FAILURE(Fly());
  StepFor(1);
  EXPECT_EQ(server_.Told("event", "Banner", "event"), "displayed ") << "also when it pays nothing";
  LevelsManager::Instance()->CurrentLevel()->RestartLevel();

  AskForVideo();
  ASSERT_TRUE(IsShown());
  // The title has to stay within its rectangle in a wide window and in a tall one, whatever the
  // ad's text asks for.
  for (const Vec2 size : {Vec2{1280, 720}, Vec2{720, 1280}}) {
    Screen::size = size;
    Screen::resized.Raise(size);
    StepFor(0.1);
    const auto& title = *View().Find("title")->Get<Label>();
    EXPECT_LE(title.Layout().Size().x, title.Get<UiRect>()->Size().x);
    EXPECT_LE(title.Layout().Size().y, title.Get<UiRect>()->Size().y);
  }
}

// Without a server the game's own little show plays the videos.
TEST(AdvertisingWithoutServerTest, AVideoIsADance) {
  Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
  NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
  GameRun run;
  auto& ads = run.services.Get<CustomAdvertisingManager>();
  std::string answers;
  // Starts a video, lets the given time pass and releases the pointer over the close button. The
  // answers add up over the calls.
  const auto watch = [&](double seconds) {
    run.StepUntil([] { return false; }, 1);
    ads.ShowVideo([&](bool isWatched) { answers += isWatched ? "reward " : "nothing "; }, "revive");
    run.StepUntil([] { return false; }, seconds);
    auto& view = AdvertisingEditorCanvas::Instance();
    const auto* close = view.GetNode().Find("full-screen/close");
    Input::Point({PointerPhase::Up, view.Get<Canvas>()->View() * close->WorldPosition()});
    run.StepUntil([] { return false; }, 0.2);
  };
  // Six seconds earn the reward and two don't. The third round shows that closing early doesn't
  // spoil the next video.
  watch(6);
  watch(2);
  watch(6);
  EXPECT_EQ(answers, "reward nothing reward ");
  // The game's own show stands in for videos but not for interstitials.
  EXPECT_FALSE(ads.IsAdModuleByPlacementAvailable(AdModule::Interstitial, "Default"));
}

// Each case pairs an attribution, stored or just received, with a list of configs, and names the
// pace that must follow from them.
TEST(AdPaceTest, FollowsTheSourceOfTheInstall) {
  struct Case {
    const char *stored, *answer, *configs;
    // Empty where no config may be applied; the cooldown is then expected to be 0.
    std::optional<float> cooldown;
    float delay;
  };
  // The fractions check the rounding: 90.7 and 40.9 have to come out as 90 and 40.
  const std::string list = R"([{"MediaSourceName": "web", "AndroidInterstitialConfig":
      {"IsActive": true, "FirstInterstitialDelay": 90.7, "InterstitialCooldown": 40.9}, "IosInterstitialConfig": {}},
      {"MediaSourceName": "off", "AndroidInterstitialConfig": {"IsActive": false, "InterstitialCooldown": 5}}])";
  // In turn: a source that matches, one that differs in its capital, one that is switched off, one
  // known from storage while the answer is empty, a broken list, and a cooldown too large for a
  // float.
  for (const auto& [stored, answer, configs, cooldown, delay] :
       {Case{"", "web", list.c_str(), 40, 90}, Case{"", "Web", list.c_str(), {}, 0},
        Case{"", "off", list.c_str(), {}, 0},
        Case{R"({"hasData": true, "mediaSource": "web"})", "", list.c_str(), 40, 90},
        Case{"", "web", "[{\"MediaSourceName\": 7", {}, 0},
        Case{"",
             "web",
             R"([{"MediaSourceName": "web", "AndroidInterstitialConfig":
            {"IsActive": true, "InterstitialCooldown": 1e300}}])",
             {},
             0}}) {
    CustomPrefs::SetString(AdDataOverrides::AttributionDataKey, stored);
    AppsFlyerConfig config;
    AppsFlyerService service(config);
    AppsFlyerAttribution attribution(service);
    InGameAbTestData settings;
    const MediaSourcesConfig sources{configs};
    AdDataOverrides overrides(attribution, settings, sources);
    const auto task = overrides.Initialize();
    // Even with a stored attribution the task isn't done before the service has answered.
    EXPECT_FALSE(task.Done());
    // Doubled braces stand for single ones in the format, so "web" becomes {"media_source":
    // "web"}.
    service.ConversionDataReceived.Raise(fmt::format(R"({{"media_source": "{}"}})", answer));
    Clock::Main().Advance();
    // The answer alone doesn't finish the task here; the clock is advanced and the waiting tasks
    // are run before the check.
    Tasks::Main().Run();
    EXPECT_TRUE(task.Done());
    EXPECT_EQ(settings.AfterResultInterstitialCooldown(), cooldown.value_or(0)) << answer << configs;
    EXPECT_EQ(settings.FirstInterstitialDelay, delay);
    EXPECT_EQ(settings.IsMediaSourceConfigApplied, cooldown.has_value());
  }
}
}  // namespace
