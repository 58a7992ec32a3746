/*
 * Starts groups of services and checks how their outcome is told. Initialize passes the user's
 * consent to the services, starts them, on a worker if they want it, and waits until each has
 * reported or failed. Then the manager tells the joint result once: first the callback before,
 * then OnInitialized, then the callback after.
 */
#include "core/scheduling/services_initializer.h"

#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/workers.h"

namespace {
// Reports the given status from within Initialize, so whoever starts it must already be listening.
// With None it stays silent until a test raises the event, and with fails it throws instead of
// reporting.
struct FakeService : IInitializable {
  FakeService(InitializationStatus s, bool onWorker = false, bool f = false) : status(s), async(onWorker), fails(f) {}
  bool IsAsyncInitializationEnabled() const override { return async; }
  void SetUserConsent(bool isConsentAvailable) override { consent = isConsentAvailable; }
  void Initialize() override {
    ++starts;
    if (fails) throw std::runtime_error("no answer");
    if (status != InitializationStatus::None) OnServiceInitialized.Raise(*this, status);
  }
  InitializationStatus status;
  bool async, fails;
  std::optional<bool> consent;
  int starts = 0;
};
// Writes the callbacks and the event into one text to show their order, and keeps count of the
// services that became available.
struct Manager : ServicesInitializer {
  bool IsConsentAvailable() const override { return consent; }
  void BeforeInitializationCallback(InitializationStatus) override { told += "before "; }
  void AfterInitializationCallback(InitializationStatus) override { told += "after "; }
  void AvailableServicesChanged(IInitializable&, bool added) override { available += added ? 1 : -1; }
  Subscription heard = OnInitialized.Subscribe([this](InitializationStatus s) { told += NameOf(s) + " "; });
  bool consent = false;
  std::string told;
  int available = 0;
};
class ServicesInitializerTest : public testing::Test {
 protected:
  void Steps(int count) {
    while (count-- > 0) {
      // Lets work on other threads finish before the step that picks up its result, so the number
      // of steps needed doesn't depend on the speed of the machine.
      Workers::WaitAll();
      world_.Step();
    }
  }
  Services services_;
  World world_{services_};
  Manager manager_;
};

TEST_F(ServicesInitializerTest, TellsOnceHowAllOfThemWent) {
  FakeService good{InitializationStatus::Success}, warned{InitializationStatus::Warning},
      onWorker{InitializationStatus::Success, true}, failing{InitializationStatus::Success, true, true};
  manager_.consent = true;
  auto first = manager_.Initialize({&good, &warned, &onWorker});
  EXPECT_EQ(manager_.told, "");  // never inside the call
  Steps(4);
  // A warning doesn't spoil the joint result.
  EXPECT_EQ(std::exchange(manager_.told, {}), "before Success after ");
  EXPECT_TRUE(first.Done() && good.consent == true && onWorker.consent == true);
  EXPECT_EQ(manager_.available, 3);

  manager_.consent = false;
  FakeService last{InitializationStatus::Success};
  // The error thrown on the worker makes the joint result Failed, but the other service is started
  // all the same.
  auto second = manager_.Initialize({&failing, &last});
  Steps(4);
  EXPECT_EQ(manager_.told, "before Failed after ");
  EXPECT_TRUE(second.Done() && last.starts == 1 && last.consent == false);
  // Only last was added; a service that failed isn't available.
  EXPECT_EQ(manager_.available, 4);
}

TEST_F(ServicesInitializerTest, WaitsForTheSilentAndStartsNobodyTwice) {
  FakeService silent{InitializationStatus::None};
  auto first = manager_.Initialize({&silent});
  // The service is still at work for the first call, so the second must not start it again.
  auto again = manager_.Initialize({&silent});
  Steps(10);
  EXPECT_EQ(silent.starts, 1);
  EXPECT_EQ(manager_.told, "");
  // The late report ends the waiting, and the result is told once although there were two calls.
  silent.OnServiceInitialized.Raise(silent, InitializationStatus::Success);
  Steps(1);
  EXPECT_EQ(manager_.told, "before Success after ");
}

TEST_F(ServicesInitializerTest, NothingToStartIsToldAtOnce) {
  auto task = manager_.Initialize({});
  EXPECT_TRUE(task.Done());
  // With nobody to wait for, the result None is told inside the call, without a step. No callback
  // after it has come by then.
  EXPECT_EQ(manager_.told, "before None ");
}
}  // namespace
