/*
 * Drives the consent windows, the platform's form and the consent flow through UserConsentManager
 * in a small stepped world. The fixture writes a configuration into the preferences and reports
 * the network as reachable; a test stores an earlier answer there, starts a request with Detach
 * and looks the window up under the scene root. A window can be looked up as soon as the request
 * returns, while closing, focus and the form need steps of the world. The last tests need no
 * world: they check the collected analytics parameters and the order of the flow's steps.
 */
#include "core/platform/network_reachability_handler.h"
#include "engine/platform/app_events.h"
#include "engine/platform/input.h"
#include "engine/platform/preferences.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"
#include "services/consent/consent_platform.h"
#include "services/consent/ucm_config_loader.h"
#include "services/consent/user_consent_manager.h"
#include "services/consent/windows/gdpr_window_controller.h"
#include "services/consent/windows/privacy_settings_window_controller.h"

namespace {
class ConsentWindowsTest : public testing::Test {
 protected:
  ConsentWindowsTest() {
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    // The configuration goes under the loader's cache key, so it has to be in the preferences
    // before a test asks the manager for anything.
    Preferences::Main().SetString(UcmConfigLoader::CacheKey, R"({
      "schemaVersion": 1, "termsPrivacyVersion": 2, "gdpr": {"mode": "all"}, "gdprNoWindowAfterRevoke": {"mode": "all"},
      "gdprRevoke": {"mode": "none"}, "cmp": {"mode": "all"}, "att": {"mode": "none"}})");
  }
  // Stores the enum as its integer, as if the player had answered in an earlier run, so no window
  // has to be clicked through first.
  void Answer(GdprConsentState state) {
    Preferences::Main().SetInt(UserConsentContext::PrefsGdprStateKey, static_cast<int>(state));
  }
  // Counts sixty steps as one second: 0.1 makes 6 steps, 0.2 makes 12.
  void StepFor(double seconds) {
    for (int i = 0; i < seconds * 60; ++i) world_.Step();
  }
  // Gives null when no such window is open, which the tests use to check that one has gone.
  template <class Window>
  Window* Shown() {
    return world_.Root().GetInChildren<Window>();
  }
  // The path is relative to the child named window, and the result is dereferenced at once, so the
  // control has to exist.
  Node& In(ConsentWindow* window, const std::string& name) { return *window->GetNode().Find("window/" + name); }
  UserConsentManager& Manager() { return UserConsentManager::Instance(); }

  Services services_;
  World world_{services_};
};

// The switch starts off because the stored answer is a revoked one. The first click grants
// consent, and the second must neither take it back nor leave the switch off. Only RemoveConsent,
// called past the window, revokes it, and the open window has to follow.
TEST_F(ConsentWindowsTest, ASwitchThatMustNotGoOffSlidesBack) {
  Answer(GdprConsentState::Revoked);
  Detach(Manager().ShowPrivacySettings());
  // The second request must find the first window and add none, hence the count of one below.
  Detach(Manager().ShowPrivacySettings());
  EXPECT_EQ(world_.Root().GetAllInChildren<ConsentWindow>().size(), 1u);
  auto* toggle = In(Shown<ConsentWindow>(), "data row/data toggle").Get<Toggle>();
  EXPECT_FALSE(toggle->IsOn());
  toggle->OnClick();
  EXPECT_TRUE(Manager().GdprConsent());
  toggle->OnClick();
  EXPECT_TRUE(toggle->IsOn());
  EXPECT_TRUE(Manager().GdprConsent());
  Manager().RemoveConsent();  // from elsewhere
  EXPECT_FALSE(toggle->IsOn());
  // Closing answers whether there was something to close: true here, false once the window has
  // gone after the steps.
  EXPECT_TRUE(Manager().ClosePrivacySettings());
  StepFor(0.1);
  EXPECT_FALSE(Shown<ConsentWindow>());
  EXPECT_FALSE(Manager().ClosePrivacySettings());
}

// With consent granted, neither the data row nor the ad choices are offered, and the two remaining
// links have to end up at the same height.
TEST_F(ConsentWindowsTest, WhereNothingCanBeChosenTheRestMovesTogether) {
  Answer(GdprConsentState::Granted);
  Detach(Manager().ShowPrivacySettings());
  auto* window = Shown<ConsentWindow>();
  EXPECT_FALSE(In(window, "data row").IsActive());
  EXPECT_FALSE(In(window, "ad choices").IsActive());
  EXPECT_EQ(In(window, "terms").Get<UiRect>()->position.y, In(window, "privacy policy").Get<UiRect>()->position.y);
}

// The first argument of ShowGdprWindow decides whether the question may be left. With false there
// is no close button and the manager refuses to close it; with true both are possible, and leaving
// keeps the earlier revoked answer.
TEST_F(ConsentWindowsTest, TheQuestionOpenedFromTheSettingsCanBeLeft) {
  Answer(GdprConsentState::Revoked);
  Detach(Manager().ShowGdprWindow(false, ""));
  EXPECT_FALSE(Shown<GDPRWindowController>()->IsCloseButtonShown());
  EXPECT_FALSE(Manager().CloseGdprWindow());
  // The controller's own Close works even where CloseGdprWindow has refused; the steps after it
  // let the window go before the next one opens.
  Shown<GDPRWindowController>()->Close();
  StepFor(0.1);

  Detach(Manager().ShowGdprWindow(true, "de"));
  auto* window = Shown<GDPRWindowController>();
  EXPECT_EQ(In(window, "accept/accept text").Get<Label>()->Text(), "Akzeptieren");
  EXPECT_TRUE(window->IsCloseButtonShown());
  Detach(Manager().ShowPrivacySettings());
  EXPECT_FALSE(Manager().IsPrivacySettingsShown());  // not over it
  EXPECT_TRUE(Manager().CloseGdprWindow());
  EXPECT_TRUE(Manager().IsGdprConsentRevoked());

  StepFor(0.1);
  Detach(Manager().ShowGdprWindow(true, ""));
  Shown<GDPRWindowController>()->Accept();
  EXPECT_TRUE(Manager().LastGdprWindowAccepted() && Manager().GdprConsent());
}

// The window focuses its accept button by itself. After the focus is lost, a Tab key or the
// application's return to the foreground must bring back that same control.
TEST_F(ConsentWindowsTest, KeysLeadBackToTheLastControl) {
  Detach(Manager().ShowGdprWindow(false, ""));
  StepFor(0.2);
  const auto accept = Pointer::Focus();
  EXPECT_EQ(accept.Get(), In(Shown<ConsentWindow>(), "accept").Get<Button>());
  // Clears the focus and then steps, so that the loss is noticed before the key arrives.
  Pointer::SetFocus({});
  StepFor(0.1);
  Input::key.Raise({.key = Key::Tab});
  EXPECT_EQ(Pointer::Focus(), accept);
  Pointer::SetFocus({});
  StepFor(0.1);
  AppEvents::focusChanged.Raise(true);
  EXPECT_EQ(Pointer::Focus(), accept);
}

// ---- the platform's form ----
struct OpenForm : LocalConsentPlatform {
  // Stays open until a test sets isAnswered. The throw comes after the wait, so a broken form
  // fails only once it has been shown, and the exception leaves through the awaited task.
  Task<> ShowForm() override {
    ++shown;
    co_await Until([this] { return isAnswered; });
    if (isBroken) throw std::runtime_error("no");
  }
  int shown = 0;
  bool isAnswered = false, isBroken = false;
};

// Two clicks and a direct request come while the form is open, and together they may show it just
// once. The window behind it is locked meanwhile and has to be usable again even though the form
// ends with an exception.
TEST_F(ConsentWindowsTest, TheFormOpensOnceAndLeavesTheWindowUsable) {
  IConsentPlatform::current = std::make_unique<OpenForm>();
  auto& form = static_cast<OpenForm&>(*IConsentPlatform::current);
  Detach(form.UpdateConsentInformation());
  UserConsentContext("").SetCmpAnswered();
  StepFor(1);
  Detach(Manager().ShowPrivacySettings());
  StepFor(0.2);
  auto* button = In(Shown<ConsentWindow>(), "ad choices").Get<Button>();
  button->OnClick();
  button->OnClick();
  Detach(Manager().ShowCmpFromSettings());
  StepFor(1);
  EXPECT_EQ(form.shown, 1);
  EXPECT_FALSE(Shown<ConsentWindow>()->Get<CanvasGroup>()->isInteractable);
  // Both flags are set before the next step, so the form wakes from its wait and goes straight to
  // the throw.
  form.isAnswered = form.isBroken = true;
  StepFor(0.1);
  EXPECT_TRUE(Shown<ConsentWindow>()->Get<CanvasGroup>()->isInteractable);
  EXPECT_FALSE(Manager().NeedShowCmpButton());  // it failed in this run
}

// ---- the flow, without a peer ----
TEST_F(ConsentWindowsTest, AnotherPlatformOfConsentKeepsTheFormAway) {
  Answer(GdprConsentState::Granted);
  Preferences::Main().SetString(UserConsentContext::PrefsTermsPrivacyVersion, "2.0");
  bool isFinished = false;
  std::string steps;
  Manager().UcmStepFinishedCallback = [&](const std::string& step) { steps += step + ' '; };
  // A listener that throws must not keep the flow from finishing: the callback still runs and
  // IsFlowFinished still holds.
  const auto failing = Manager().FlowFinished.Subscribe([] { throw std::runtime_error("no"); });
  Manager().StartFlow([&] { isFinished = true; }, true);
  StepFor(1);
  EXPECT_TRUE(isFinished && Manager().IsFlowFinished());
  // The steps report in this order, and no ATT step is among them.
  EXPECT_EQ(steps, "GdprStep CmpStep ");
  EXPECT_FALSE(Shown<ConsentWindow>());
}

// Before the flow has run, the request leaves the form alone. The flow itself does not show it
// either, so the first round of the loop brings the count to 1 and the second must leave it there.
TEST_F(ConsentWindowsTest, AFormNeverSeenCanBeShownLater) {
  Answer(GdprConsentState::Granted);
  IConsentPlatform::current = std::make_unique<OpenForm>();
  auto& form = static_cast<OpenForm&>(*IConsentPlatform::current);
  form.isAnswered = true;
  Detach(Manager().TryShowCmpIfNeverShown());  // it isn't known yet whether it applies
  StepFor(1);
  EXPECT_EQ(form.shown, 0);
  Preferences::Main().SetString(UserConsentContext::PrefsTermsPrivacyVersion, "2.0");
  Manager().StartFlow({}, true);
  StepFor(1);
  for (int i = 0; i < 2; ++i) {
    Detach(Manager().TryShowCmpIfNeverShown());
    StepFor(1);
    EXPECT_EQ(form.shown, 1);
  }
}
TEST_F(ConsentWindowsTest, TrackingIsNoQuestionOnDesktops) {
  auto status = ATTManagerAuthorizationStatus::NotDetermined;
  // The answer comes within the call itself, since status is compared without a step in between.
  Manager().CheckATTStatus([&](ATTManagerAuthorizationStatus answer) { status = answer; });
  EXPECT_EQ(status, ATTManagerAuthorizationStatus::Authorised);
  const auto asked = Manager().ShowAtt();
  StepFor(0.1);
  EXPECT_TRUE(asked.Done());
}

// The callbacks run in the order they were added, on the same parameters. The first sets level and
// bat, the second clears them and throws, so its change is undone, and the third erases bat, which
// leaves level alone. Once the third is removed, bat is there again.
TEST(ConsentParameters, OfAFailingPartOfTheGameAreLeftOut) {
  auto& manager = UserConsentManager::Instance();
  manager.AddDataCollectionToggleParameters([](AnalyticsParameters& p) { p = {{"level", 1}, {"bat", "oak"}}; });
  manager.AddDataCollectionToggleParameters([](AnalyticsParameters& p) {
    p.clear();
    throw std::runtime_error("no");
  });
  const int third = manager.AddDataCollectionToggleParameters([](AnalyticsParameters& p) { p.erase("bat"); });
  AnalyticsParameters parameters;
  manager.CollectDataCollectionToggleParameters(parameters);
  EXPECT_EQ(parameters.dump(), R"({"level":1})");
  manager.RemoveDataCollectionToggleParameters(third);
  manager.CollectDataCollectionToggleParameters(parameters);
  EXPECT_EQ(parameters.dump(), R"({"level":1,"bat":"oak"})");
  // An empty function is refused when it is added, not when the parameters are collected.
  EXPECT_THROW(manager.AddDataCollectionToggleParameters({}), std::invalid_argument);
}

TEST(ConsentSteps, MustComeInAnOrderThatMakesSense) {
  using enum ConsentStep;
  // Each list breaks one rule, and the text is the end of the message expected for it. A missing
  // step is named as missing, a present one in the wrong place as misplaced.
  const std::pair<std::vector<ConsentStep>, const char*> cases[] = {
      {{Cmp, Att}, "GDPR step is required!"},
      {{Cmp, Gdpr, Att}, "GDPR step should be first!"},
      {{Gdpr, Att}, "CMP step is required!"},
      {{Gdpr, Cmp}, "ATT step is required for IOS 14.5+!"},
      {{Gdpr, Att, Cmp}, "ATT step should be after CMP step!"}};
  for (const auto& [steps, problem] : cases) {
    try {
      UserConsentManager::CheckSteps(steps);
      // Reached only if CheckSteps accepted the list.
      ADD_FAILURE() << problem;
    } catch (const std::exception& e) {
      EXPECT_TRUE(std::string(e.what()).ends_with(problem)) << e.what();
    }
  }
  // A prewarmed ATT step counts as the required ATT step.
  EXPECT_NO_THROW(UserConsentManager::CheckSteps({Gdpr, Cmp, PrewarmedAtt}));
}
}  // namespace
