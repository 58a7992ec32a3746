/*
 * Checks what an answer on consent sets off: the event that reports it, in a form for each
 * service, and the calls that switch the SDKs. Appliers are registered by name in the static
 * SdkConsent, where a no reaches some at once and others after about two seconds. That delay runs
 * on world steps, so the tests move time on with StepFor and read the order of calls from heard_.
 */
#include "engine/platform/app_events.h"
#include "engine/platform/preferences.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "services/analytics/local_data_services.h"
#include "services/consent/firebase_consent_manager.h"
#include "services/consent/sdk_consent_integrations.h"
#include "services/consent/user_consent_context.h"

namespace {
// ---- the event of a change ----
TEST(ToggleEvent, HasAFormForEachService) {
  const auto event = ToggleEvent::Create(true, [](AnalyticsParameters& parameters) {
    // Value collides with the event's own value, even in another case, and is dropped, as is null.
    // 0.1f widens to 0.10000000149, so the shortest form is written instead. UINT64_MAX doesn't
    // fit a signed 64-bit number and becomes text. The app services don't get ga_name, since
    // Google Analytics reserves that prefix.
    parameters = {{"Value", "mine"}, {"text", "a\"b\\\n\x01"}, {"float", 0.1f},
                  {"whole", -3},     {"flag", false},          {"huge", UINT64_MAX},
                  {"none", nullptr}, {"nan", std::nan("")},    {"ga_name", 2.5}};
  });
  EXPECT_EQ(event.ToJson(), R"({"value":"true","text":"a\"b\\\n\u0001","float":0.1,"whole":-3,"flag":"false",)"
                            R"("huge":"18446744073709551615","nan":"NaN","ga_name":2.5})");
  EXPECT_EQ(event.ToTexts().at("float"), "0.1");
  EXPECT_EQ(event.ToAppServices(), (AnalyticsParameters{{"value", "true"},
                                                        {"text", "a\"b\\\n\x01"},
                                                        {"float", 0.1},
                                                        {"whole", -3},
                                                        {"flag", "false"},
                                                        {"huge", "18446744073709551615"},
                                                        {"nan", "NaN"}}));
}
TEST(ToggleEvent, TheAppServicesTake25PlainNames) {
  const auto event = ToggleEvent::Create(false, [](AnalyticsParameters& parameters) {
    // A name of 41 letters, a leading digit and a hyphen are refused. value takes one of the 25
    // places, so p0 to p23 fill the other 24. The texts keep them all: 1 + 3 + 30 = 34.
    parameters = {{std::string(41, 'a'), 1}, {"1st", 1}, {"a-b", 1}};
    for (int i = 0; i < 30; ++i) parameters[fmt::format("p{}", i)] = i;
  });
  const auto parameters = event.ToAppServices();
  EXPECT_EQ(parameters.size(), 25u);
  EXPECT_EQ(parameters.begin().key(), "value");
  EXPECT_EQ(std::prev(parameters.end()).key(), "p23");
  EXPECT_EQ(event.ToTexts().size(), 34u);
}
TEST(ToggleEvent, GoesWithoutAGameThatFails) {
  // What the callback throws is caught, and the event keeps its own value.
  const auto event = ToggleEvent::Create(false, [](AnalyticsParameters&) { throw std::runtime_error("no"); });
  EXPECT_EQ(event.ToJson(), R"({"value":"false"})");
}

// ---- who hears of an answer, and when ----
struct SlowAppServices : LocalAppServicesSdk {
  bool IsReady() const override { return isReady; }
  void SetAnalyticsCollectionEnabled(bool on) override { switches += on ? '+' : '-'; }
  void SetConsent(const Consent& consent) override { signals.push_back(consent); }
  bool isReady = false;
  std::string switches;
  std::vector<Consent> signals;
};

class SdkConsentTest : public testing::Test {
 protected:
  SdkConsentTest() {
    // The registrations are static and would otherwise carry over from the test before.
    SdkConsent::Reset();
    // The last argument decides whether a no may wait. The failing applier comes before quick,
    // which must still be told.
    SdkConsent::Register("slow", Hear("slow"), {}, true);
    SdkConsent::Register(
        "failing", [](bool) -> bool { throw std::runtime_error("no"); }, {}, false);
    SdkConsent::Register("quick", Hear("quick"), {}, false);
  }
  SdkConsent::Applier Hear(const std::string& name) {
    return [this, name](bool on) {
      heard_ += name + (on ? "+ " : "- ");
      return true;
    };
  }
  void StepFor(double seconds) {
    for (int i = 0; i < seconds * 60; ++i) world_.Step();
  }
  Services services_;
  World world_{services_};
  std::string heard_;
};

TEST_F(SdkConsentTest, ANoLeavesTimeToDeliver) {
  SdkConsent::Revoke();
  StepFor(1.9);
  EXPECT_EQ(heard_, "quick- ");
  StepFor(0.2);
  EXPECT_EQ(heard_, "quick- slow- ");
}
TEST_F(SdkConsentTest, ANoTakenBackInTimeChangesNothing) {
  SdkConsent::Revoke();
  // The yes cancels the no that slow is still waiting for, and goes out in the order of
  // registration.
  SdkConsent::Apply(true);
  StepFor(3);
  EXPECT_EQ(heard_, "quick- slow+ quick+ ");
}
TEST_F(SdkConsentTest, APlayerWhoTurnsAwayIsNotWaitedFor) {
  SdkConsent::Revoke();
  // Without focus the app may be suspended before the delay ends, so the pending no goes out now,
  // and the later steps must not repeat it.
  AppEvents::focusChanged.Raise(false);
  EXPECT_EQ(heard_, "quick- slow- ");
  StepFor(3);
  EXPECT_EQ(heard_, "quick- slow- ");
}
TEST_F(SdkConsentTest, AnAnswerOfAnEarlierRunIsAppliedAtOnce) {
  Preferences::Main().SetInt(UserConsentContext::PrefsGdprStateKey, static_cast<int>(GdprConsentState::Revoked));
  // This applier may wait for a no, but one that is already stored reaches it during the
  // registration.
  SdkConsent::Register("late", Hear("late"), {}, true);
  EXPECT_EQ(heard_, "late- ");
}

TEST_F(SdkConsentTest, AttributionThatTheGameStoppedStaysStopped) {
  DataServices::attribution = std::make_unique<LocalAttributionSdk>();
  auto& sdk = *DataServices::attribution;
  AppsFlyerConsentIntegration::Apply(false);
  EXPECT_TRUE(sdk.IsStopped() && AppsFlyerConsentIntegration::StoppedByUcm());
  AppsFlyerConsentIntegration::Apply(true);
  EXPECT_FALSE(sdk.IsStopped() || AppsFlyerConsentIntegration::StoppedByUcm());

  sdk.Stop(true);
  AppsFlyerConsentIntegration::Apply(false);
  // The game had stopped the SDK before the no came, so this yes doesn't undo the stop, and Apply
  // returns false.
  EXPECT_FALSE(AppsFlyerConsentIntegration::Apply(true));
  EXPECT_TRUE(sdk.IsStopped());
}

TEST_F(SdkConsentTest, AppServicesThatStartSlowlyGetTheLatestSignals) {
  DataServices::appServices = std::make_unique<SlowAppServices>();
  auto& sdk = static_cast<SlowAppServices&>(*DataServices::appServices);
  FirebaseConsentManager::SetConsent(false);
  // Both signals arrive before the SDK is ready. The later one replaces the first, so a single
  // record comes out in the end.
  FirebaseConsentManager::SetConsent(true);
  StepFor(5);
  EXPECT_TRUE(sdk.signals.empty());
  sdk.isReady = true;
  StepFor(1.1);
  EXPECT_EQ(sdk.signals, (std::vector{IAppServicesSdk::Consent{true, true, true, true}}));
  EXPECT_EQ(sdk.switches, "");  // the player hasn't answered
  SdkConsent::Apply(false);
  FirebaseConsentManager::SetConsent(true);
  EXPECT_EQ(sdk.switches, "-");
}
TEST_F(SdkConsentTest, AppServicesThatNeverStartAreGivenUp) {
  DataServices::appServices = std::make_unique<SlowAppServices>();
  auto& sdk = static_cast<SlowAppServices&>(*DataServices::appServices);
  EXPECT_FALSE(FirebaseConsentManager::SetAnalyticsCollectionEnabled(true));
  // The wait is over within 62 seconds, after which even a ready SDK gets no late switch.
  StepFor(62);
  sdk.isReady = true;
  StepFor(5);
  EXPECT_EQ(sdk.switches, "");
}
}  // namespace
