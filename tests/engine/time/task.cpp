/*
 * Checks tasks, which are coroutines that the step of a world resumes. Small tasks wait, fail,
 * nest or loop, and the tests count the steps until they are done. A second takes 60 steps.
 * Guarded objects write into a shared trace when they go, which shows that a cancelled task is
 * taken down, and in which order.
 */
#include "engine/time/task.h"

#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

namespace {
std::string trace;
void Say(const std::string& what) { trace += what + " "; }
std::string Told() { return std::exchange(trace, {}); }

// Lives in a coroutine's frame, so "~name" tells when that frame is gone, whether it ended or was
// cut off.
struct Guarded {
  std::string name;
  ~Guarded() { Say("~" + name); }
};
Task<int> Number(int n, double wait) {
  co_await Delay(wait);
  co_return n;
}
Task<int> Now(int n) { co_return n; }
Task<> Fails() {
  co_await NextFrame();
  throw std::runtime_error("bad luck");
}
// Takes the text by value: the frame then has its own, as the caller's temporary is gone by the
// first step.
Task<int> Sum(std::string big) {
  auto a = Number(1, 0.5), b = Number(2, 1);  // both run at once
  co_return co_await a + co_await b + static_cast<int>(big.size());
}
// Each awaited task is done at once, so a million rounds would overflow the stack if each left a
// call behind.
Task<> Loop() {
  long sum = 0;
  for (int i = 0; i < 1'000'000; ++i) sum += co_await Now(1);
  EXPECT_EQ(sum, 1'000'000);
}
Task<> Sleep(std::string name, double seconds) {
  const Guarded guarded{name};
  co_await Delay(seconds);
  Say(name);
}
Task<std::string> Answer(Completion<std::string> completion) { co_return co_await completion; }

class Flow : public Component {
 public:
  REFLECT(Flow)
  void OnEnable() override { Start(Outer()); }

 private:
  Task<> Inner(std::string text) {
    const Guarded guarded{"inner"};
    co_await NextFrame();
    // Destroying its own node does not stop the code at once: it runs on to the next co_await,
    // with mine_ still readable, and ends there.
    GetNode().Destroy();
    Say("still " + text + mine_);
    co_await NextFrame();
    Say("never");
  }
  Task<> Outer() {
    const Guarded guarded{"outer"};
    co_await Inner("alive ");
    Say("never");
  }
  std::string mine_ = "mine";
};

class TaskTest : public testing::Test {
 protected:
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  Services services_;
  World world_{services_};
};

TEST_F(TaskTest, WaitsEndOnTheStep) {
  auto sum = Sum(std::string(50, 'x'));
  // The waits of 0.5 and 1 second overlap, so 60 steps suffice and not 90. The result is 1 + 2 +
  // 50.
  Steps(59);
  EXPECT_FALSE(sum.Done());
  Steps(1);
  ASSERT_TRUE(sum.Done());
  EXPECT_EQ(sum.Result(), 53);
}

TEST_F(TaskTest, DetachedTasksLiveOnAndTellWhatTheyThrow) {
  std::string log;
  const LogListener listener([&](LogLevel, std::string_view text) { log += text; });
  Detach(Loop());
  Detach(Fails());
  Steps(2);
  EXPECT_NE(log.find("failed: bad luck"), std::string::npos);
  EXPECT_EQ(Tasks::Main().Owned(), 0u);
}

// The services that they use go next.
TEST(Task, DetachedOnesEndWithTheLastWorld) {
  Services services;
  auto first = std::make_unique<World>(services), last = std::make_unique<World>(services);
  Detach(Sleep("detached", 9));
  first.reset();
  // Detached tasks belong to no single world; they go when the last one does, here without having
  // said "detached".
  EXPECT_EQ(Told(), "");
  last.reset();
  EXPECT_EQ(Told(), "~detached ");
}

TEST_F(TaskTest, ATaskEndsWithItsComponent) {
  world_.Root().AddChild("flow").Add<Flow>();
  Steps(3);
  // The inner frame goes before the one that awaits it.
  EXPECT_EQ(Told(), "still alive mine ~inner ~outer ");
}

TEST_F(TaskTest, AllAndAny) {
  const auto two = [] {
    std::vector<Task<>> tasks;
    tasks.push_back(Sleep("x", 1));
    tasks.push_back(Sleep("y", 0.1));
    return tasks;
  };
  auto any = Any(two());
  Steps(20);
  ASSERT_TRUE(any.Done());
  // The index of the winner: "y" waits 0.1 seconds. The loser is cancelled, so "~x" comes without
  // "x".
  EXPECT_EQ(any.Result(), 1u);
  EXPECT_EQ(Told(), "y ~y ~x ");
  auto all = All(two());
  Steps(59);
  EXPECT_FALSE(all.Done());
  Steps(1);
  EXPECT_TRUE(all.Done());
}

TEST_F(TaskTest, RealTimeOutsHoldWhileTheGameIsSlow) {
  // Real time moves only when the test sets it. Within goes by this clock, not by the steps.
  double wall = 0;
  Clock::Main().realNow = [&] { return wall; };
  Clock::Main().SetBaseScale(0.3f);
  Clock::Main().SetPaused(true);
  EXPECT_FLOAT_EQ(Clock::Main().Scale(), 0.05f);
  // At a scale of 0.05 one second of game time takes 1200 steps, so slow cannot end by itself in
  // the seven run here.
  auto slow = Within(3, Number(4, 1)), quick = Within(3, Now(5));
  auto unscaled = []() -> Task<> { co_await UnscaledDelay(0.1); }();
  Steps(6);
  EXPECT_TRUE(unscaled.Done() && !slow.Done());
  wall = 3;
  Steps(1);
  ASSERT_TRUE(slow.Done() && quick.Done());
  EXPECT_EQ(slow.Result(), std::nullopt);
  EXPECT_EQ(quick.Result(), 5);
  Clock::Main().SetPaused(false);
  EXPECT_FLOAT_EQ(Clock::Main().Scale(), 0.3f);
}

TEST_F(TaskTest, AnswersFromOtherThreadsCountOnceAndNeverReachTheCancelled) {
  Completion<std::string> done, other;
  auto waiting = Answer(done);
  auto lost = std::make_unique<Task<std::string>>(Answer(other));
  // The copies share one state with the originals. An answer is only stored here; the next step
  // resumes the waiting task, and a second answer is ignored.
  std::thread([done, other] {
    other.Set("x");
    done.Set("first");
    done.Set("second");
  }).join();
  EXPECT_FALSE(waiting.Done());
  // Cancelled after the answer came, before it would resume.
  const auto cut = world_.schedule.Subscribe([&] { lost.reset(); });
  Steps(1);
  ASSERT_TRUE(waiting.Done());
  EXPECT_EQ(waiting.Result(), "first");
}
}  // namespace
