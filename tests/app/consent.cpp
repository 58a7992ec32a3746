/*
 * Plays whole starts of the program against a local HTTP peer and checks who is asked for consent,
 * what the data services are told, and whether the start gets as far as the menu. A test sets the
 * peer's answers or the stored preferences first, calls StartGame, steps the world until a window
 * or the menu shows, and taps buttons through pointer input. StartGame replaces the world and the
 * services but leaves the preferences, so a second call in one test is a later launch by the same
 * player. The listening services write to the shared `heard`, which each start empties, so its
 * text also shows the order of the calls.
 */
#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/logging/build_info.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/outside_service.h"
#include "engine/platform/preferences.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "services/analytics/local_data_services.h"
#include "services/consent/firebase_consent_manager.h"
#include "services/consent/user_consent_manager.h"
#include "services/consent/user_consent_settings.h"
#include "services/consent/windows/ad_choices_form.h"
#include "services/consent/windows/gdpr_window_controller.h"
#include "services/consent/windows/privacy_settings_window_controller.h"
#include "tests/support/http_server.h"

namespace {
// What reaches the services that collect data, in order.
std::string heard;
bool HasHeard(const std::string& part) { return heard.find(part) != heard.npos; }

// Events other than the toggle's are dropped, so that exact comparisons of `heard` aren't
// disturbed by the rest of what the game reports.
struct HeardAnalytics : LocalAnalyticsSdk {
  void SetDataSendingEnabled(bool on) override { heard += on ? "analytics on; " : "analytics off; "; }
  void ReportEvent(const std::string& name, const std::string& json) override {
    // Cuts at the first comma or closing brace: a report that begins with {"value":"false" leaves
    // just that text, with its opening brace, and fields after it can change without breaking the
    // tests.
    if (name == ToggleEvent::Name) heard += json.substr(0, json.find_first_of(",}")) + "; ";
  }
};
struct HeardAttribution : LocalAttributionSdk {
  void Stop(bool isStopped) override {
    heard += isStopped ? "attribution off; " : "attribution on; ";
    // The base class is called too, so its own state follows the switch. The other two listeners
    // only record.
    LocalAttributionSdk::Stop(isStopped);
  }
};
struct HeardAppServices : LocalAppServicesSdk {
  void SetAnalyticsCollectionEnabled(bool on) override { heard += on ? "app services on; " : "app services off; "; }
  // Kept apart from `heard`, where only switches and toggle events are compared. The last call
  // wins.
  void SetConsent(const Consent& consent) override { signals = consent; }
  Consent signals{};
};

// Whole starts of the program, with a peer that says who has to be asked.
class ConsentStartTest : public testing::Test {
 protected:
  // The window is due in Germany alone. The version 3 is stored as the text "3.0", which the first
  // test compares.
  static constexpr auto kAskGermans =
      R"({"schemaVersion": 1, "termsPrivacyVersion": 3, "gdpr": {"mode": "include", "countries": ["DE"]},
          "gdprNoWindowAfterRevoke": {"mode": "all"}, "cmp": {"mode": "none"}, "att": {"mode": "none"}, "later": 1})";
  // The country is in lower case here while the peer answers "DE", so the form appears only if the
  // comparison disregards case.
  static constexpr auto kAskGermansOnAds =
      R"({"schemaVersion": 1, "termsPrivacyVersion": 1, "gdpr": {"mode": "none"},
          "gdprNoWindowAfterRevoke": {"mode": "all"}, "cmp": {"mode": "include", "countries": ["de"]},
          "att": {"mode": "none"}})";

  // Members are built before this body runs, so the peer already has its url. The settings have to
  // point to it before StartGame, which starts the requests.
  ConsentStartTest() {
    CustomPrefs::SetBool("is_hit_tutorial_finished", true);  // a new player starts in a match
    // Reachability is answered here, so the result doesn't depend on the network of the machine
    // that runs the tests.
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    auto& settings = *Asset<UserConsentSettings>("settings/UserConsentSettings.json");
    settings.configUrl = peer_.url + "/ucmconfig";
    settings.countryUrl = peer_.url + "/mycountry";
  }
  // The flag and the counter are atomic because a test uses them while the peer answers. The two
  // answers are plain strings, so change them only before a start.
  void Answer(const HttpServer::Connection& connection) {
    ++requests_;
    // The request is counted and then held without a reply until the client gives up, which is a
    // different case from an error answer.
    if (isSilent_) return connection.WaitUntilClosed();
    // The space after the path belongs to the comparison: it ends the path in the request line, so
    // a longer path doesn't match. Whatever isn't the rules gets the country.
    connection.Send(HttpServer::Ok(connection.request.starts_with("GET /ucmconfig ") ? rules_ : country_));
  }

  // The order matters. The old world goes first because it was built on the services replaced
  // below, and `heard` is emptied after that, so nothing said during the teardown counts for the
  // new start. The listeners are in place before the bindings are installed and the scene is
  // loaded, so they hear the start from its beginning.
  void StartGame() {
    world_.reset();
    heard.clear();
    DataServices::analytics = std::make_unique<HeardAnalytics>();
    DataServices::attribution = std::make_unique<HeardAttribution>();
    DataServices::appServices = std::make_unique<HeardAppServices>();
    services_ = std::make_unique<Services>();
    MainInstaller::InstallBindings(*services_);
    ServicesInstaller::InstallBindings(*services_);
    DataServices::analytics->Activate({.apiKey = "key"});
    world_ = std::make_unique<World>(*services_);
    world_->LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
  }
  // Returns the condition as it stands at the end, so one that comes true in the last step still
  // counts. The limit runs on RealNow: tests that tie this clock to the game's get a limit in game
  // time, which passes as fast as the steps can run.
  bool StepUntil(const std::function<bool()>& condition, double seconds = 30) {
    const double end = Clock::Main().RealNow() + seconds;
    while (!condition() && Clock::Main().RealNow() < end) {
      world_->Step();
      // Frames without drawing take next to no time, so a short sleep lets the peer's answer
      // arrive within a sensible number of steps.
      if (isPeerAsked_) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
  }
  // Counts 60 steps to a second, so 0.5 makes 30 steps. A part of a step is rounded up.
  void StepFor(double seconds) {
    for (int i = 0; i < seconds * 60; ++i) world_->Step();
  }
  // False as long as the manager or the menu doesn't exist, so it can be polled from the first
  // frame on.
  static bool IsMenuShown() {
    const auto screens = GUIScreenManager::InstanceIfExist();
    const auto* menu = screens ? screens->ScreenByType(GUIScreenType::Menu) : nullptr;
    return menu && menu->IsShown();
  }
  template <class Window>
  Window* Shown() const {
    return world_->Root().GetInChildren<Window>();
  }
  void Tap(const std::string& button) {  // in the topmost window on consent
    StepFor(0.2);
    // The form on ads can lie above the privacy settings, and both are consent windows, so the
    // form has to be looked for first.
    auto* window =
        Shown<AdChoicesForm>() ? static_cast<ConsentWindow*>(Shown<AdChoicesForm>()) : Shown<ConsentWindow>();
    // A failed assertion leaves only this helper. The test that called it goes on.
    ASSERT_TRUE(window);
    const Node* node = window->GetNode().Find("window/" + button);
    // The node's place is turned into a pixel, so the tap takes the way of a real touch instead of
    // calling the button's handler.
    const Vec2 pixel = window->Get<Canvas>()->View() * node->WorldPosition();
    // Six steps pass after each phase, so the press and the release reach the game in different
    // frames.
    for (const auto phase : {PointerPhase::Down, PointerPhase::Up}) {
      Input::Point({phase, pixel});
      StepFor(0.1);
    }
  }

  std::string rules_ = kAskGermans, country_ = R"({"country_code": "DE"})";
  std::atomic<bool> isSilent_ = false;
  std::atomic<int> requests_ = 0;
  bool isPeerAsked_ = true;
  // Declared after what its answers read, so it is built later and stops earlier than those. The
  // world, declared last, is destroyed first, before the services it was built on and while the
  // peer still runs.
  HttpServer peer_{[this](const auto& connection) { Answer(connection); }};
  std::unique_ptr<Services> services_;
  std::unique_ptr<World> world_;
};

// Three launches of one player: he accepts, isn't asked again and then withdraws, and the third
// start has to keep the withdrawal.
TEST_F(ConsentStartTest, AsksOnceAndTellsEveryService) {
  StartGame();
  ASSERT_TRUE(StepUntil([&] { return Shown<GDPRWindowController>(); }));
  StepFor(5);
  Input::key.Raise({.key = Key::Escape});
  StepFor(0.2);
  EXPECT_TRUE(Shown<GDPRWindowController>());  // there is no way past it
  EXPECT_FALSE(IsMenuShown());
  EXPECT_EQ(heard, "");  // nobody collects while the question is open
  Tap("accept");
  ASSERT_TRUE(StepUntil(&IsMenuShown));
  EXPECT_EQ(Preferences::Main().GetString(UserConsentContext::PrefsTermsPrivacyVersion), "3.0");
  EXPECT_TRUE(HasHeard("app services on; "));
  EXPECT_TRUE(HasHeard("analytics on; "));
  // Accepting in the window switches the services on without a toggle event, the only thing here
  // that writes "value".
  EXPECT_FALSE(HasHeard("value"));

  // Copied before the second start, because the counter goes on.
  const int requests = requests_;
  StartGame();
  ASSERT_TRUE(StepUntil([&] { return Shown<GDPRWindowController>() || IsMenuShown(); }));
  EXPECT_TRUE(IsMenuShown());
  if (!BuildInfo::IsDebugBuild) EXPECT_EQ(requests_, requests);  // once a day

  StepFor(3);
  heard.clear();
  // Detached because the test has to go on stepping and tapping while the window is open.
  Detach(UserConsentManager::Instance().ShowPrivacySettings());
  Tap("data row/data toggle");
  // Attribution stops at once, but the two services that carry the event stay on for a while.
  // Switched off in the same moment, they might lose the report of the withdrawal itself.
  EXPECT_EQ(heard, R"({"value":"false"; attribution off; )");  // the others still deliver that
  StepFor(2.1);
  EXPECT_EQ(heard, R"({"value":"false"; attribution off; analytics off; app services off; )");
  Tap("back");
  EXPECT_FALSE(Shown<ConsentWindow>());

  StartGame();
  ASSERT_TRUE(StepUntil([&] { return Shown<GDPRWindowController>() || IsMenuShown(); }));
  StepFor(3);
  EXPECT_TRUE(IsMenuShown());
  EXPECT_TRUE(HasHeard("attribution off; "));
  EXPECT_TRUE(HasHeard("analytics off; "));
  // The leading space makes this match the "on" text of each of the three services.
  EXPECT_FALSE(HasHeard(" on; "));

  heard.clear();
  // Granting goes the other way round: the services are switched on first and the event comes
  // last, so they are already collecting when it is reported.
  UserConsentManager::Instance().GrantGdprConsent();
  EXPECT_EQ(heard, R"(attribution on; analytics on; app services on; {"value":"true"; )");
}

TEST_F(ConsentStartTest, TheFormOnAdsComesWhereItAppliesAndAgainOnWish) {
  rules_ = kAskGermansOnAds;
  StartGame();
  ASSERT_TRUE(StepUntil([&] { return Shown<AdChoicesForm>(); }));
  Tap("measure row/measure toggle");
  Tap("save");
  ASSERT_TRUE(StepUntil(&IsMenuShown));
  // Looks the service up at each call, because StartGame replaces it and a kept reference would
  // point to the destroyed one.
  const auto signals = [] { return static_cast<HeardAppServices&>(*DataServices::appServices).signals; };
  // Only the measure switch was touched, so the last signal stays false until the personal switch
  // is turned on further down.
  EXPECT_EQ(signals(), (IAppServicesSdk::Consent{true, true, true, false}));

  StartGame();
  ASSERT_TRUE(StepUntil([&] { return Shown<AdChoicesForm>() || IsMenuShown(); }));
  EXPECT_TRUE(IsMenuShown());
  // Opened underneath the consent windows, so that the end of the test can tell whether one Escape
  // closes one window or two.
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Settings, "test",
                                         {.isOverlayedPopup = true, .isDuplicationAllowed = true});
  StepFor(1);
  Detach(UserConsentManager::Instance().ShowPrivacySettings());
  Tap("ad choices");
  ASSERT_TRUE(StepUntil([&] { return Shown<AdChoicesForm>(); }));
  StepFor(0.2);
  Input::key.Raise({.key = Key::Escape});  // it asks for a choice
  StepFor(0.5);
  EXPECT_TRUE(Shown<AdChoicesForm>());
  Tap("personal row/personal toggle");
  Tap("save");
  EXPECT_EQ(Preferences::Main().GetString(FirebaseConsentManager::PurposesKey), "1001");
  EXPECT_EQ(signals(), (IAppServicesSdk::Consent{true, true, true, true}));
  EXPECT_TRUE(Shown<PrivacySettingsWindowController>());
  const auto escape = [&] {
    Input::key.Raise({.key = Key::Escape});
    StepFor(0.5);
  };
  escape();
  EXPECT_FALSE(Shown<ConsentWindow>());
  EXPECT_TRUE(GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::Settings)) << "one window for each key";
  escape();
  EXPECT_FALSE(GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::Settings));
}

// Closing isn't an answer: the start goes on to the menu, and the next start shows the form again.
TEST_F(ConsentStartTest, AFormClosedWithoutAnAnswerDoesNotHoldTheStart) {
  rules_ = kAskGermansOnAds;
  StartGame();
  ASSERT_TRUE(StepUntil([&] { return Shown<AdChoicesForm>(); }));
  Shown<AdChoicesForm>()->Close();
  ASSERT_TRUE(StepUntil(&IsMenuShown));
  StartGame();
  EXPECT_TRUE(StepUntil([&] { return Shown<AdChoicesForm>(); }));  // it asks again
}

TEST_F(ConsentStartTest, TroubleWithThePeerNeitherBlocksNorDecides) {
  const auto isAskedOrInMenu = [&] { return Shown<GDPRWindowController>() || IsMenuShown(); };
  country_ = R"({"country_code": "US"})";
  // The 5 among the countries makes the whole answer invalid. A player in the US would reach the
  // menu under these rules too, so it is the missing "ucm_config" that proves they were rejected
  // and not stored.
  rules_ = R"({"schemaVersion": 1, "termsPrivacyVersion": 1, "gdpr": {"mode": "include", "countries": ["DE", 5]}})";
  StartGame();
  ASSERT_TRUE(StepUntil(isAskedOrInMenu));
  EXPECT_TRUE(IsMenuShown());  // the built-in rules ask nobody
  EXPECT_FALSE(Preferences::Main().Has("ucm_config"));

  Preferences::Main().Clear();  // a new player, whose country isn't known: he is asked
  CustomPrefs::SetBool("is_hit_tutorial_finished", true);
  rules_ = kAskGermans;
  // Three letters aren't accepted as a country code, so the country stays unknown although the
  // peer has answered.
  country_ = R"({"country_code": "DEU"})";
  StartGame();
  ASSERT_TRUE(StepUntil(isAskedOrInMenu));
  EXPECT_TRUE(Shown<GDPRWindowController>());

  Preferences::Main().Clear();
  // Set again after each Clear, as otherwise the start would lead into a match and not to the
  // menu.
  CustomPrefs::SetBool("is_hit_tutorial_finished", true);
  isSilent_ = true;
  isPeerAsked_ = false;
  // Real time now follows the game's, so waiting for the silent peer costs steps and not seconds.
  // The limit of 15 below is game time as well.
  Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
  StartGame();
  ASSERT_TRUE(StepUntil(isAskedOrInMenu, 15));
  EXPECT_TRUE(IsMenuShown());
}

TEST_F(ConsentStartTest, OfflineTheLastRulesHold) {
  // Stands for what an earlier start has stored. The region is in lower case and the rules say
  // "DE", so case mustn't matter here either.
  Preferences::Main().SetString("ucm_config", kAskGermans);
  Preferences::Main().SetString("CMP_region_code", "de");
  NetworkReachabilityHandler::Instance().isReachable = [] { return false; };
  isSilent_ = true;
  StartGame();
  ASSERT_TRUE(StepUntil([&] { return Shown<GDPRWindowController>() || IsMenuShown(); }));
  EXPECT_TRUE(Shown<GDPRWindowController>());
  Tap("accept");
  ASSERT_TRUE(StepUntil(&IsMenuShown));
  Detach(UserConsentManager::Instance().ShowPrivacySettings());
  StepFor(0.2);
  const Node& window = Shown<PrivacySettingsWindowController>()->GetNode();
  // Without a network the row with the data switch isn't active, although consent has just been
  // given.
  EXPECT_FALSE(const_cast<Node&>(window).Find("window/data row")->IsActive());
}

class TroubledPlatformTest : public ConsentStartTest, public testing::WithParamInterface<OutsideMood> {};
TEST_P(TroubledPlatformTest, DoesNotHoldTheStart) {
  Preferences::Main().SetString("ucm_config", kAskGermansOnAds);
  Preferences::Main().SetString("CMP_region_code", "de");
  auto& settings = *Asset<UserConsentSettings>("settings/UserConsentSettings.json");
  settings.configUrl = settings.countryUrl = "";
  Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
  isPeerAsked_ = false;
  // Has to be set before the start, which is when the consent service is first used.
  Outside::moods[OutsideService::Consent] = GetParam();
  StartGame();
  // The limit is game time. A service that hangs must be given up within it.
  ASSERT_TRUE(StepUntil([&] { return Shown<AdChoicesForm>() || IsMenuShown(); }, 25));
  EXPECT_TRUE(IsMenuShown());
  // Trouble isn't taken for a choice: no button for the form is offered, and no answer is stored
  // that would keep a later start from asking.
  EXPECT_FALSE(UserConsentManager::Instance().NeedShowCmpButton());
  EXPECT_FALSE(Preferences::Main().Has(UserConsentContext::PrefsCmpKey));
}
// Makes one test for each mood. GoogleTest accepts only letters, digits and underscores in the
// names returned here.
INSTANTIATE_TEST_SUITE_P(All, TroubledPlatformTest, testing::Values(OutsideMood::Fails, OutsideMood::Hangs),
                         [](const auto& test) { return NameOf(test.param); });
}  // namespace
