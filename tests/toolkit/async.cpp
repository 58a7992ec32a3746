/*
 * Checks waiting, time limits, cancellation and fallback on a clock that the test moves itself.
 * The fixture advances that clock with each step of the world, so seconds pass without real
 * waiting, and the tasks are examined between two such runs.
 */
#include "toolkit/util/async.h"

#include "engine/scene/services.h"
#include "engine/scene/world.h"

using namespace std::chrono_literals;

namespace {
class AsyncTest : public testing::Test {
 protected:
  AsyncTest() {
    Clock::Main().realNow = [this] { return now_; };
  }
  void Run(double seconds) {
    // The step comes before the clock moves, so the world sees the time at which the step begins.
    for (const double end = now_ + seconds; now_ < end; now_ += Clock::kStep) world_.Step();
  }
  // Tells a task that still waits from one that ended well, which gives an empty text, or badly,
  // which gives the message.
  static std::string Problem(Task<>& task) {
    if (!task.Done()) return "not done";
    try {
      task.Result();
    } catch (const std::exception& e) {
      return e.what();
    }
    return "";
  }
  Services services_;
  World world_{services_};
  double now_ = 0;
  bool isOn_ = true;
  std::function<bool()> isOn = [this] { return isOn_; };
};
Task<int> Answer(int value, double after) {
  co_await UnscaledDelay(after);
  if (value < 0) throw std::runtime_error("no answer");
  co_return value;
}
}  // namespace

TEST_F(AsyncTest, WaitsAsLongAsTheConditionHolds) {
  auto task = Async::WaitWhile(isOn, 5s);
  auto other = Async::WaitUntil([&] { return !isOn_; });
  Run(1);
  EXPECT_FALSE(task.Done() || other.Done());
  isOn_ = false;
  Run(0.1);
  EXPECT_EQ(Problem(task), "");
  EXPECT_TRUE(other.Done());
  // The condition is asked before any waiting, so with isOn_ already false no step is needed.
  EXPECT_TRUE(Async::WaitWhile(isOn).Done()) << "over before it began";
}

TEST_F(AsyncTest, RunsOutOfTime) {
  auto task = Async::WaitWhile(isOn, 1s);
  auto told = Async::WaitWhileOrTimeout(isOn, 500ms);
  Run(0.9);
  EXPECT_FALSE(task.Done());
  // This form reports the timeout in its result, whereas plain WaitWhile throws. At 0.9 s the
  // limit of 500 ms has passed and that of 1 s has not; the next 0.2 s pass it.
  EXPECT_EQ(told.Result(), (Async::HowItEnded{.IsTimeout = true}));
  Run(0.2);
  EXPECT_EQ(Problem(task), "[WaitWhile]: Timeout threshold [00:00:01] reached");
}

TEST_F(AsyncTest, IsCancelled) {
  std::stop_source source;
  auto told = Async::WaitUntilOrTimeout([] { return false; }, 1s, source.get_token());
  auto answer = Async::WithCancellation(Answer(5, 2), source.get_token());
  source.request_stop();
  Run(0.1);
  EXPECT_EQ(told.Result(), (Async::HowItEnded{.IsCancelled = true}));
  EXPECT_THROW(answer.Result(), Async::OperationCancelled);
  auto early = Answer(7, 0);
  ASSERT_TRUE(early.Done());
  // The stop has been requested by now, but a result that is already there wins over the
  // cancellation.
  EXPECT_EQ(Async::WithCancellation(std::move(early), source.get_token()).Result(), 7) << "it was there already";
}

TEST_F(AsyncTest, CatchTellsOnce) {
  std::string told;
  const LogListener listener([&](LogLevel, std::string_view text) { told += text; });
  // The failure goes to the log and the caller gets the default value, 0 for an int.
  EXPECT_EQ(Async::Catch(Answer(-1, 0)).Result(), 0);
  EXPECT_EQ(told, "no answer");
  std::stop_source source;
  source.request_stop();
  EXPECT_EQ(Async::Catch(Async::WithCancellation(Answer(1, 1), source.get_token())).Result(), 0);
  // The text is unchanged: a cancellation also yields 0 but is not logged as an error.
  EXPECT_EQ(told, "no answer");
}

TEST_F(AsyncTest, TheFirstInTimeOrTheSecond) {
  // The first task answers at 0.5 s, within its limit of 1 s, and wins although the second is
  // ready at once. In the next pair it would need 3 s, so the second one's answer at 2 s is taken.
  // In the last pair it fails in time, and its error is passed on without falling back to the
  // second.
  auto first = Async::PrimaryOrSecondary(Answer(1, 0.5), Answer(2, 0), 1s);
  auto second = Async::PrimaryOrSecondary(Answer(1, 3), Answer(2, 2), 1s);
  auto failing = Async::PrimaryOrSecondary(Answer(-1, 0.5), Answer(2, 0), 1s);
  Run(2.1);
  EXPECT_EQ(first.Result(), 1);
  EXPECT_EQ(second.Result(), 2);
  EXPECT_THROW(failing.Result(), std::runtime_error);
}
