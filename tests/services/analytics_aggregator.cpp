/*
 * Drives the aggregator with recording back ends and compares the exact text they wrote down, so
 * order and repetition count as much as content. Events sent before consent, or before their back
 * end is registered, wait in a queue that stepping the world empties; with nothing waiting, events
 * go straight through. The two trackers run over the same aggregator, while the validation rules
 * are tested without it.
 */
#include "services/analytics/analytics_aggregator.h"

#include "core/platform/build_version.h"
#include "engine/platform/preferences.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"
#include "services/analytics/analytic_validation.h"
#include "services/analytics/app_trackers.h"

namespace {
using enum AnalyticsServiceType;

class AnalyticsAggregatorTest : public testing::Test {
 protected:
  // Writes down what it is told.
  struct BackEnd : IAnalyticsSender {
    std::string told;
    bool fails = false;
    void SendEvent(const std::string& eventName, const AnalyticsParameters&, bool) override {
      if (fails) throw std::runtime_error("broken");
      told += eventName + " ";
    }
    void SendBuffer() override { told += "push "; }
    void SetHasUserConsent(bool hasConsent) override { told += hasConsent ? "yes " : "no "; }
  };
  void Send(const std::string& name, AnalyticsServiceType to = Default) {
    aggregator_.SendEvent(name, AnalyticsParameters::object(), false, to);
  }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  Services services_;
  World world_{services_};
  BackEnd metrica_, other_;
  AnalyticsAggregator aggregator_;
};

TEST_F(AnalyticsAggregatorTest, EventsWaitForTheAnswerAndLeaveInOrder) {
  // Each reading moves the clock on by 20 ms. The start value is captured before the function is
  // replaced, so it comes from the clock as it was.
  Clock::Main().realNow = [now = Clock::Main().RealNow()]() mutable { return now += 0.02; };  // one event for a frame
  Send("a");
  aggregator_.AddService(AppMetrica, metrica_);
  Send("b");
  Steps(3);
  EXPECT_EQ(metrica_.told, "");
  aggregator_.SetHasUserConsent(true);
  // Consent is there, but a and b still wait, so c has to queue up behind them. d finds the queue
  // empty and needs no step.
  Send("c");
  Steps(5);
  Send("d");
  EXPECT_EQ(metrica_.told, "yes a b c push d ");
}

TEST_F(AnalyticsAggregatorTest, ANoDropsWhatWaitsAndWhatFollows) {
  aggregator_.AddService(AppMetrica, metrica_);
  Send("a");
  aggregator_.SetHasUserConsent(false);
  Send("b");
  aggregator_.SetHasUserConsent(true);
  Send("c");
  Steps(3);
  aggregator_.SetHasUserConsent(false);  // what the back end still holds may leave
  Send("d");
  EXPECT_EQ(metrica_.told, "no yes c push no ");
}

TEST_F(AnalyticsAggregatorTest, EventsWaitForTheirBackEnd) {
  aggregator_.SetHasUserConsent(true);
  aggregator_.AddService(AppMetrica, metrica_);
  // metrica_ gets this at once, while it also has to wait for Firebase, which isn't registered
  // yet. The event to Default isn't kept for the latecomer.
  Send("all", All);
  Send("mine");
  EXPECT_EQ(metrica_.told, "yes all mine ");
  aggregator_.AddService(Firebase, other_);
  Steps(3);
  EXPECT_EQ(other_.told, "yes all push ");
  EXPECT_EQ(aggregator_.SendToServicesExcept(AppMetrica | Appsflyer, "toggle", {}), 1);
}

TEST_F(AnalyticsAggregatorTest, AFailingBackEndKeepsNobodyFromLaterEvents) {
  metrica_.fails = true;
  aggregator_.AddService(AppMetrica, metrica_);
  // Both back ends listen under AppMetrica, and the one that throws is registered first. Its
  // exceptions must not keep the queued a and b, or the direct c, from the other.
  aggregator_.AddService(AppMetrica | Firebase, other_);
  Send("a");
  Send("b");
  aggregator_.SetHasUserConsent(true);
  Steps(3);
  Send("c");
  EXPECT_EQ(other_.told, "yes a b push c ");
}

TEST_F(AnalyticsAggregatorTest, KeepsTheOldestThousand) {
  int warnings = 0;
  const LogListener log([&](LogLevel level, std::string_view) { warnings += level == LogLevel::Warning; });
  aggregator_.MaxBufferedEvents = 3;
  for (const char* name : {"a", "b", "c", "d", "e"}) Send(name);
  // d and e both find the buffer of three full, yet one warning covers them.
  EXPECT_EQ(warnings, 1);
  aggregator_.AddService(AppMetrica, metrica_);
  aggregator_.SetHasUserConsent(true);
  Steps(5);
  EXPECT_EQ(metrica_.told, "yes a b c push ");
}

TEST_F(AnalyticsAggregatorTest, AnUpdateIsReportedOnceItHasArrived) {
  auto& store = Preferences::Main();
  store.SetString(AppVersionTracker::AppVersionKey, "0.9");
  { const AppVersionTracker refused(aggregator_); }
  // The tracker's event was still waiting for an answer, and this no throws it away. The stored
  // version must stay 0.9, or the update would not be reported later.
  aggregator_.SetHasUserConsent(false);
  EXPECT_EQ(store.GetString(AppVersionTracker::AppVersionKey), "0.9");
  aggregator_.SetHasUserConsent(true);
  aggregator_.AddService(AppMetrica, metrica_);
  const AppVersionTracker tracker(aggregator_), same(aggregator_);
  EXPECT_EQ(metrica_.told, "yes app_update ");
}

TEST_F(AnalyticsAggregatorTest, ACrashIsReportedOnce) {
  aggregator_.AddService(AppMetrica, metrica_);
  aggregator_.SetHasUserConsent(true);
  metrica_.told.clear();
  const CrashTracker tracker(aggregator_);
  // The handler stays subscribed during all the steps, but the crash is sent once. A logged error
  // without an exception doesn't count as a crash.
  const auto broken = world_.input.Subscribe([] { throw std::runtime_error("oops"); });
  Steps(3);
  LogError("only an error");
  Steps(3);
  EXPECT_EQ(metrica_.told, "crash ");
}

TEST(AnalyticValidation, KnowsWhatIsBad) {
  const auto settings = AnalyticValidationSettings::Enabled({"ignored"});
  // The first entry spells out the pair's type, which the bare braces after it rely on. A minus
  // passes in front of a digit, as in -5, but not between letters or at the end.
  for (const auto& [value, isValid] : {std::pair{AnalyticsParameters("plain -5"), true},
                                       {"Capital", false},
                                       {"a,b", false},
                                       {"a-b", false},
                                       {"end-", false},
                                       {nullptr, true},
                                       {-3, true}}) {
    const AnalyticsEvent event{"e", {{"key", value}}};
    if (isValid)
      EXPECT_NO_THROW(settings.ValidateEventParameters(event)) << value;
    else
      EXPECT_THROW(settings.ValidateEventParameters(event), std::logic_error) << value;
    EXPECT_NO_THROW(settings.ValidateEventParameters({"e", {{"ignored", value}}}));
    EXPECT_NO_THROW(AnalyticValidationSettings::Disabled().ValidateEventParameters(event));
  }
}
}  // namespace
