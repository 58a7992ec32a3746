/*
 * Checks when ads may appear, what callers are told about them and where a banner lies. The test
 * service opens no full-screen ad by itself: the manager asks it to show one, and the test then
 * reports its beginning or end through Begin and End. The fixture feeds the manager a clock, a
 * connection flag, a player and tuning values that tests change at will. State piles up within a
 * test, so the order of its lines is part of what it checks. The banner layout is checked on its
 * own, as plain arithmetic.
 */
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"
#include "services/ads/advertising_manager.h"
#include "services/ads/banner_layout.h"

namespace {
// A service with one ad of each kind, which appears and closes when a test says so.
class Banner : public BannerModuleImplementor {
 public:
  using BannerModuleImplementor::BannerModuleImplementor;
  bool IsBannerAvailable() const override { return true; }
  void ShowBanner(const std::string&) override { isShown = true; }
  void HideBanner() override { isShown = false; }
  void LoadBanner() override {}
  bool isShown = false;
};
// The base is a template parameter, so inherited members are only found through this->. Error
// given to Begin means that the ad failed to open; End reports that it was closed.
template <class Base>
class FullScreen : public Base {
 public:
  using Base::Base;
  void End(AdActionResultType result) { this->Invoke(this->OnAdHide, {.result = result}); }
  void Begin(AdActionResultType result) { this->Invoke(this->OnAdShow, {.result = result}); }
  bool isReady = true;
};
class Video : public FullScreen<RewardedVideoModuleImplementor> {
 public:
  using FullScreen::FullScreen;
  bool IsVideoAvailable() const override { return isReady; }
  void ShowVideo(const std::string&) override {}
};
class Break : public FullScreen<InterstitialModuleImplementor> {
 public:
  using FullScreen::FullScreen;
  bool IsInterstitialAvailable() const override { return isReady; }
  void ShowInterstitial(const std::string&) override {}
};
class Promo : public FullScreen<CrossPromoModuleImplementor> {
 public:
  using FullScreen::FullScreen;
  bool IsInterstitialAvailable() const override { return isReady; }
  void ShowInterstitial() override {}
};
struct Service : IAdvertisingService {
  bool IsSupportedByCurrentPlatform() const override { return true; }
  std::string ServiceName() const override { return "test"; }
  // The interface hands out changeable modules from a const method. Casting const away is allowed
  // because no Service here is a const object.
  std::vector<EventAdsImplementor*> SupportedAdsModules() const override {
    auto* self = const_cast<Service*>(this);
    return {&self->banner, &self->pause, &self->video, &self->promo};
  }
  void SetReady() override {}
  void SetUserConsent(bool) override {}
  // Answers within the call itself, so the manager is ready without a step of the world.
  void Initialize() override { OnServiceInitialized.Raise(*this, InitializationStatus::Success); }
  Banner banner{*this};
  Break pause{*this};
  Video video{*this};
  Promo promo{*this};
};
struct Player : IAdvertisingNecessaryInfo {
  bool IsPersonalDataDeleted() const override { return isDeleted; }
  int CurrentPlayerLevel() const override { return level; }
  bool isDeleted = false;
  int level = 5;
};
struct Tuning : IInGameAdvertisingAbTestData {
  bool isNeedShowInterstitialAfterResult() const override { return isAfterResult; }
  bool isNeedShowInGameRestartInterstitial() const override { return true; }
  bool isAfterResult = true;
};
struct Rewards : IAbTestRewardSettingsData {
  std::vector<RvPlacementAbTestData> GetRewardsSettings() const override { return {{"chest", {}}}; }
};

class AdvertisingRulesTest : public testing::Test {
 protected:
  AdvertisingRulesTest() {
    Clock::Main().realNow = [this] { return now_; };
    NetworkReachabilityHandler::Instance().isReachable = [this] { return isOnline_; };
    // Three different cooldowns, so that a wrong one in use shows up in the answers.
    tuning_.afterResultInterstitialCooldown = 60;
    tuning_.inGameRestartInterstitialCooldown = 30;
    tuning_.afterRewardedVideoInterstitialCooldown = 40;
    tuning_.minLevelForBannerShowing = 3;
    Detach(ads_.InitializeService());
  }
  bool Allows(AdModule module, const std::string& placement) {
    return ads_.IsAdModuleByPlacementAvailable(module, placement);
  }
  AdCallback Note() {
    return [this](AdActionResultType result) { answers_ += NameOf(result) + " "; };
  }
  Services services_;
  World world_{services_};
  double now_ = 1000;
  bool isOnline_ = true;
  Service service_;
  Player player_;
  Tuning tuning_;
  ICrossPromoAdvertisingAbTestData promo_;
  Rewards rewards_;
  // Takes the addresses of members above, so it has to be declared after them and is destroyed
  // before them.
  AdvertisingManager ads_{
      {.AdServices = {&service_},
       .AdvertisingInfo = &player_,
       .AbTestData = {&tuning_, &promo_, &rewards_},
       .AdvertisingPlacements = {{.PlacementModule = AdModule::Interstitial,
                                  .PlacementName = "Pause",
                                  .ExistedPlacementName = "AfterResult",
                                  .PlacementAvailabilityChecker = [this](const auto&) { return player_.level > 4; }}}}};
  std::string answers_;
};

// Each row changes the state and leaves it for the rows after it, so rows can't be moved or
// dropped alone. Inside this test Banner is the module, not the class above.
TEST_F(AdvertisingRulesTest, EachPlaceHasItsConditions) {
  using enum AdModule;
  struct Case {
    const char* state;
    std::function<void()> change;
    AdModule module;
    const char* placement;
    bool answer;
  };
  const auto closeVideo = [this] {
    ads_.TryShowAdByModule(RewardedVideo, "revive");
    service_.video.End(AdActionResultType::Skip);
  };
  const auto closeBreak = [this](const char* placement) {
    ads_.TryShowAdByModule(Interstitial, placement);
    service_.pause.End(AdActionResultType::Skip);
  };
  const auto nothing = [] {};
  // The video closes at 1000, so AfterResult opens again at 1040: the moment the cooldown ends
  // already counts. An ad shown there at 1040 shuts the place at 1099 and no longer at 1100.
  // InGameRestart isn't held back by that ad, and an ad at Default starts no wait for AfterResult.
  const std::vector<Case> cases{
      {"at the start", nothing, RewardedVideo, "revive", true},
      {"at the start", nothing, Interstitial, "AfterResult", true},
      {"at the start", nothing, Interstitial, "InGameRestart", true},
      {"at the start", nothing, Interstitial, "BeforeResult", false},
      {"at the start", nothing, Interstitial, "Pause", true},
      {"at the start", nothing, Banner, "Default", true},
      {"at the start", nothing, None, "Default", false},
      {"a beginner", [&] { player_.level = 2; }, Banner, "Default", false},
      {"a beginner", nothing, Interstitial, "Pause", false},
      {"a beginner", nothing, Interstitial, "AfterResult", true},
      {"experienced, no banners", [&] { player_.level = 5, tuning_.IsBannerEnabled = 0; }, Banner, "Default", false},
      {"too early for results", [&] { tuning_.isAfterResult = false; }, Interstitial, "AfterResult", false},
      {"results again", [&] { tuning_.isAfterResult = true; }, Interstitial, "AfterResult", true},
      {"data deleted", [&] { player_.isDeleted = true; }, RewardedVideo, "revive", false},
      {"data deleted", nothing, Interstitial, "Default", false},
      {"no video loaded", [&] { player_.isDeleted = service_.video.isReady = false; }, RewardedVideo, "x", false},
      {"loaded, but locked", [&] { service_.video.isReady = true, ads_.LockAd(RewardedVideo, "a"); }, RewardedVideo,
       "x", false},
      {"unlocked", [&] { ads_.UnlockAd(RewardedVideo, "a"); }, RewardedVideo, "x", true},
      {"after a video", closeVideo, Interstitial, "AfterResult", false},
      {"after a video", nothing, Interstitial, "Default", true},
      {"40 s later", [&] { now_ += 40; }, Interstitial, "AfterResult", true},
      {"after a result's ad", [&] { closeBreak("AfterResult"); }, Interstitial, "AfterResult", false},
      {"after a result's ad", nothing, Interstitial, "InGameRestart", true},
      {"59 s later", [&] { now_ += 59; }, Interstitial, "AfterResult", false},
      {"60 s later", [&] { now_ += 1; }, Interstitial, "AfterResult", true},
      {"after another's ad", [&] { closeBreak("Default"); }, Interstitial, "AfterResult", true},
  };
  for (const auto& [state, change, module, placement, answer] : cases) {
    change();
    EXPECT_EQ(Allows(module, placement), answer) << state << ": " << NameOf(module) << " " << placement;
  }
}

TEST_F(AdvertisingRulesTest, TheFirstInterstitialWaits) {
  tuning_.FirstInterstitialDelay = 1;
  EXPECT_FALSE(Allows(AdModule::Interstitial, "AfterResult"));
  // The delay is counted in steps of the world, as now_ stands still: 61 steps are just over the
  // one second.
  for (int i = 0; i < 61; ++i) world_.Step();
  EXPECT_TRUE(Allows(AdModule::Interstitial, "AfterResult"));
  // Would hold the place back for the rest of the test, but the delay applies only until the first
  // interstitial has been shown.
  tuning_.FirstInterstitialDelay = 1e6;
  ads_.TryShowAdByModule(AdModule::Interstitial, "Default");
  service_.pause.End(AdActionResultType::Skip);
  EXPECT_TRUE(Allows(AdModule::Interstitial, "AfterResult"));
}

TEST_F(AdvertisingRulesTest, AnAdAnswersOnceAndLetsNoOtherIn) {
  using enum AdActionResultType;
  ads_.TryShowAdByModule(AdModule::RewardedVideo, "revive", Note());
  service_.video.Begin(Success);
  EXPECT_TRUE(ads_.IsFullScreenAdShowing());
  // The first video still holds the screen, so both are refused at once, each through its own
  // callback.
  ads_.TryShowAdByModule(AdModule::RewardedVideo, "revive", Note());
  ads_.TryShowAdByModule(AdModule::Interstitial, "Default", Note());
  EXPECT_EQ(std::exchange(answers_, ""), "NotAvailable NotAvailable ");
  service_.video.End(Success);
  // Repeated or late reports find no waiting callback, so one Success is all the caller hears.
  service_.video.End(Success);
  service_.video.Begin(Error);
  EXPECT_EQ(std::exchange(answers_, ""), "Success ");

  ads_.TryShowAdByModule(AdModule::RewardedVideo, "revive", Note());
  // A failed opening ends the ad by itself: the screen is free again without an End.
  service_.video.Begin(Error);
  EXPECT_FALSE(ads_.IsFullScreenAdShowing());
  isOnline_ = false;
  ads_.TryShowAdByModule(AdModule::RewardedVideo, "revive", Note());
  EXPECT_EQ(answers_, "Error NoInternet ");
}

TEST_F(AdvertisingRulesTest, AWantedBannerComesBack) {
  using enum AdActionResultType;
  const bool& isShown = service_.banner.isShown;
  ads_.TryShowAdByModule(AdModule::Banner, "Default");
  EXPECT_TRUE(isShown);
  // After Error no End follows, so the failed beginning alone has to bring the banner back.
  for (const auto start : {Success, Error}) {
    ads_.TryShowAdByModule(AdModule::Interstitial, "Default");
    EXPECT_FALSE(isShown);
    service_.pause.Begin(start);
    if (start == Success) service_.pause.End(Skip);
    EXPECT_TRUE(isShown) << NameOf(start);
  }
  // Locks are counted, even under one name: two of them need two unlocks.
  ads_.LockAd(AdModule::Banner, "a");
  ads_.LockAd(AdModule::Banner, "a");
  ads_.UnlockAd(AdModule::Banner, "a");
  EXPECT_FALSE(isShown);
  ads_.UnlockAd(AdModule::Banner, "a");
  EXPECT_TRUE(isShown);
  // Hiding withdraws the wish itself, so the unlock afterwards has nothing to bring back.
  ads_.TryHideAdByModule(AdModule::Banner);
  ads_.LockAd(AdModule::Banner, "a");
  ads_.UnlockAd(AdModule::Banner, "a");
  EXPECT_FALSE(isShown);
}

TEST_F(AdvertisingRulesTest, AdsForOtherGamesHaveTheirTurnAndDailyShare) {
  promo_.xPromoFirstInterstitialShowNumber = 2;
  promo_.xPromoIntersititalPresentationOffset = 3;
  promo_.xPromoInterstitialMaxPerDay = 2;
  std::string turns;
  // The offer is read before the next ad is shown. With a first number of 2 and an offset of 3,
  // the turns are the 2nd, 5th and 8th interstitial.
  for (int shown = 0; shown < 8; ++shown) {
    turns += Allows(AdModule::Interstitial, "DefaultCrossPromo") ? "x" : ".";
    ads_.TryShowAdByModule(AdModule::Interstitial, "Default");
    service_.pause.Begin(AdActionResultType::Success);
    service_.pause.End(AdActionResultType::Skip);
  }
  EXPECT_EQ(turns, ".x..x..x");

  std::int64_t seconds = 1'700'000'000;
  Clock::Main().utcNow = [&] { return Clock::Calendar(std::chrono::seconds(seconds)); };
  Service other;
  CrossPromoController controller;
  // Handed over before Initialize, whose event is raised at once and would otherwise pass before
  // the controller knew the service.
  controller.Initialize({&other});
  other.Initialize();
  // Ads appear at 0 and 100 seconds, so the counts read 0, 1, 2. At 86400 seconds after the first
  // ad both still count; one second later the count is back to 0.
  for (const int later : {0, 100, 86300, 1}) {  // the day lasts from its first ad
    seconds += later;
    controller.UpdateInterstitialDailyData();
    answers_ += std::to_string(controller.CountInterstitialShownPerDay());
    if (later > 100) continue;
    controller.ShowInterstitial("Default", {});
    other.promo.Begin(AdActionResultType::Success);
    other.promo.End(AdActionResultType::Skip);
  }
  EXPECT_EQ(answers_, "0120");
}

TEST_F(AdvertisingRulesTest, APlacementOffersWhatTheLevelSays) {
  std::string offers;
  for (player_.level = 1; player_.level <= 7; ++player_.level)
    offers += NameOf(ads_.GetPlacementSettings("chest").showAdsState) + " ";
  EXPECT_EQ(offers, "None FreeReward None Rewarded Rewarded None Rewarded ");
  // The loop has left the level at 8.
  EXPECT_EQ(ads_.GetPlacementSettings("chest").reward, 50);
  EXPECT_THROW(ads_.GetPlacementSettings("other"), std::invalid_argument);
  // Levels begin at 1: 0 is refused with an exception instead of getting None.
  player_.level = 0;
  EXPECT_THROW(ads_.GetPlacementSettings("chest"), std::invalid_argument);
}

TEST(BannerLayoutTest, KeepsClearOfTheEdgesOfThePhone) {
  using enum BannerPosition;
  using enum DeviceOrientation;
  struct Case {
    BannerPosition position;
    DeviceOrientation orientation;
    Vec2 anchor, shift;
  };
  CustomBannerSettings settings;  // 320 x 50, three pixels for one
  // Shifts lead to the banner's centre: half its size, 480 by 75, plus a margin. Bottom in
  // Portrait is 75 + 44 = 119, Top is -(75 + 63) = -138. Upside down, the bottom needs both
  // margins, 75 + 63 + 44 = 182. In landscape the 63 moves to the sides, 480 + 63 = 543, and the
  // top has none.
  for (const auto& [position, orientation, anchor, shift] :
       {Case{Bottom, Portrait, {0.5f, 0}, {0, 119}}, Case{Top, Portrait, {0.5f, 1}, {0, -138}},
        Case{BottomRight, LandscapeLeft, {1, 0}, {-543, 119}}, Case{TopLeft, LandscapeRight, {0, 1}, {543, -75}},
        Case{BottomLeft, PortraitUpsideDown, {0, 0}, {480, 182}}}) {
    settings.position = position;
    const auto layout = BannerLayout::Of(settings, orientation);
    EXPECT_TRUE(layout.anchor == anchor && layout.shift == shift)
        << NameOf(position) << layout.shift.x << " " << layout.shift.y;
    EXPECT_EQ(layout.size, (Vec2{960, 150}));
  }
}
}  // namespace
