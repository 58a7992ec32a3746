/*
 * Checks how a request for the platform's identity ends: with the platform's own answer, or with
 * the device's id once the attempts have failed. The tests put small coroutines in place of the
 * platform's source. Request then steps a world until the task is done and gathers the log, whose
 * exact lines show how many attempts were made and why they failed.
 */
#include "backend/profile/application_identity.h"

#include "core/platform/device_info.h"
#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

namespace {
// Answers a frame late, so the caller really has to wait. The id is taken by value because the
// coroutine outlives the expression that starts it.
Task<std::string> Answer(std::string id) {
  co_await NextFrame();
  co_return id;
}
Task<std::string> Fail(std::string why) {
  co_await NextFrame();
  throw std::runtime_error(why);
}
Task<std::string> StaySilent() {
  co_await Until([] { return false; });
  co_return "";
}

class ApplicationIdentityTest : public testing::Test {
 protected:
  OperationResult<std::string> Request(const ApplicationIdentity::Options& options = {}) {
    // Makes real time follow the game's clock, so timeouts pass with the steps and not with the
    // speed of the machine.
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    const LogListener listener([this](LogLevel, std::string_view line) { log_ += std::string(line) + "\n"; });
    auto task = ApplicationIdentity::RequestAsync(options);
    // Ten seconds of the game's clock bound the loop, so a request that never ends gives an
    // unsuccessful result instead of a hanging test.
    const double start = Clock::Main().UnscaledNow();
    while (!task.Done() && Clock::Main().UnscaledNow() < start + 10) world_.Step();
    seconds_ = Clock::Main().UnscaledNow() - start;
    return task.Done() ? task.Result() : OperationResult<std::string>{"", false, ""};
  }
  static std::string OwnId() {
    std::string own;
    DeviceInfo::RequestDeviceId([&](const std::string& id) { own = id; });
    return own;
  }
  std::string log_;
  double seconds_ = 0;
  Services services_;
  // Built on services_, which therefore has to be declared before it.
  World world_{services_};
};

TEST_F(ApplicationIdentityTest, TellsEveryoneThePlatformsId) {
  ApplicationIdentity::platform = [] { return Answer("a-1"); };
  std::string told;
  const auto heard =
      ApplicationIdentity::Completed.Subscribe([&](const OperationResult<std::string>& r) { told += r.Result; });
  const auto result = Request();
  EXPECT_TRUE(result.IsSuccess);
  EXPECT_EQ(result.Result, "a-1");
  EXPECT_EQ(told, "a-1");
  // Only the beginning is compared, because the rest of the measured time differs from run to run.
  EXPECT_TRUE(log_.starts_with("[ApplicationIdentity]: a-1\n[ApplicationIdentity]: Time to retrieve identity: 00:00:0"))
      << log_;
}

struct BadSource {
  std::function<Task<std::string>()> ask;
  std::string message;
};
TEST_F(ApplicationIdentityTest, TheDevicesOwnIdStandsIn) {
  const std::string zeros = "00000000-0000\u20130000";
  for (const auto& [ask, message] :
       std::vector<BadSource>{{[=] { return Answer(zeros); }, "Invalid identity [" + zeros + "] received"},
                              {[] { return Fail("gone"); }, "gone"},
                              {[] { return Fail(" "); }, "Unknown error"},
                              {StaySilent, "Timeout (00:00:00.5000000)"}}) {
    ApplicationIdentity::platform = ask;
    log_.clear();
    const auto result = Request();
    EXPECT_TRUE(result.IsSuccess);
    EXPECT_EQ(result.Result, OwnId());
    // Three timeouts of 0.5 s make 1.5 s, which leaves less than half a second for all pauses
    // between attempts.
    EXPECT_LT(seconds_, 2);
    EXPECT_EQ(log_, fmt::format("[ApplicationIdentity]: (1) {0}\n[ApplicationIdentity]: (2) {0}\n"
                                "[ApplicationIdentity]: (3) {0}\n[ApplicationIdentity]: Failed to request application "
                                "identity after 3 attempts. [RegularIdentity] was requested as fallback\n",
                                message));
  }
}

TEST_F(ApplicationIdentityTest, CanBeGivenUp) {
  ApplicationIdentity::platform = StaySilent;
  std::stop_source stop;
  stop.request_stop();
  // The source never answers and the token is stopped beforehand. With no retries there is still
  // one attempt, as the log confirms.
  EXPECT_EQ(Request({.Timeout = TimeSpan(-1), .Token = stop.get_token(), .RetryAttempts = 0}).Result, OwnId());
  EXPECT_TRUE(
      log_.starts_with("[ApplicationIdentity]: (1) Operation cancelled\n"
                       "[ApplicationIdentity]: Failed to request application identity after 1 attempts."))
      << log_;
}
}  // namespace
