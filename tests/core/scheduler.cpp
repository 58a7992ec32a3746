/*
 * Measures in steps of the world when scheduled calls come. A step is a sixtieth of a second, so a
 * delay of 0.5 takes 30 steps. Calls are made during a step, not inside the scheduling call, and
 * each belongs to a target node without which it is dropped.
 */
#include "core/scheduling/scheduler.h"

#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"

namespace {
class SchedulerTest : public testing::Test {
 protected:
  // Takes the counter by reference, because it changes while the world steps. Returns how many
  // steps the next call took, or atMost if none came.
  int StepsUntil(const int& calls, int atMost = 1000) {
    const int before = calls;
    int steps = 0;
    while (calls == before && steps < atMost) {
      world_.Step();
      ++steps;
    }
    return steps;
  }
  Services services_;
  World world_{services_};
  Node& target_ = world_.Root().AddChild("target");
  IScheduler& scheduler_ = Scheduler::Instance();
  int calls_ = 0;
  std::function<void()> count_ = [this] { ++calls_; };
};

TEST_F(SchedulerTest, CallsOnceWhenTheTimeHasPassed) {
  scheduler_.CallMethodWithDelay(&target_, count_, 0);
  EXPECT_EQ(StepsUntil(calls_), 1);
  scheduler_.CallMethodWithDelay(&target_, count_, 0.5f);
  EXPECT_EQ(StepsUntil(calls_), 30);
  for (int i = 0; i < 100; ++i) world_.Step();
  EXPECT_EQ(calls_, 2);

  // At half speed the same delay takes twice the steps. The true at the end of the second call
  // makes it ignore the scale.
  Clock::Main().SetBaseScale(0.5f);
  scheduler_.CallMethodWithDelay(&target_, count_, 0.5f);
  EXPECT_EQ(StepsUntil(calls_), 60);
  scheduler_.CallMethodWithDelay(&target_, count_, 0.5f, true);
  EXPECT_EQ(StepsUntil(calls_), 30);
}

TEST_F(SchedulerTest, ACallFromACallWaitsForTheNextTick) {
  scheduler_.CallMethodWithDelay(
      &target_, [&] { scheduler_.CallMethodWithDelay(&target_, count_, 0); }, 0);
  // The outer call comes in the first step. What it schedules must wait for the second, or calls
  // that schedule each other could keep a tick from ending.
  EXPECT_EQ(StepsUntil(calls_), 2);
}

TEST_F(SchedulerTest, DropsWhatWasTakenBackAndWhatLostItsTarget) {
  // Three calls that must not come: one taken back, one without a target and one whose target is
  // destroyed before the step.
  scheduler_.UnscheduleTask(scheduler_.CallMethodWithDelay(&target_, count_, 0));
  scheduler_.CallMethodWithDelay(nullptr, count_, 0);
  Node& other = world_.Root().AddChild("other");
  scheduler_.CallMethodWithDelay(&other, count_, 0);
  other.Destroy();
  EXPECT_EQ(StepsUntil(calls_, 10), 10);
}

TEST_F(SchedulerTest, RepeatsAndCatchesUpOneCallATick) {
  scheduler_.ScheduleMethod(&target_, count_, 0.1f);
  EXPECT_EQ(StepsUntil(calls_), 6);
  EXPECT_EQ(StepsUntil(calls_), 6);
  scheduler_.UnscheduleAllMethodForTarget(&target_);
  EXPECT_EQ(StepsUntil(calls_, 10), 10);

  // Without an interval the method is called in each tick.
  scheduler_.ScheduleMethod(&target_, count_);
  EXPECT_EQ(StepsUntil(calls_), 1);
  EXPECT_EQ(StepsUntil(calls_), 1);
}

TEST_F(SchedulerTest, FindsAMethodAgain) {
  struct Bell {
    int rings = 0;
    void Ring() { ++rings; }
  } bell;
  // Built from an object and its member function, so that scheduling, pausing and removing it can
  // find the same entry.
  const Method<> ring(&bell, &Bell::Ring);
  scheduler_.ScheduleMethod(&target_, ring, 5);
  scheduler_.ScheduleMethod(&target_, ring, 0.5f);  // the same one, sooner
  scheduler_.ScheduleMethod(&target_, count_, 0.5f);
  // The second scheduling replaced the interval of 5, which would have taken 300 steps.
  EXPECT_EQ(StepsUntil(bell.rings), 30);
  EXPECT_EQ(calls_, 1);

  for (int i = 0; i < 15; ++i) world_.Step();
  scheduler_.PauseMethod(&target_, ring);
  for (int i = 0; i < 60; ++i) world_.Step();
  EXPECT_EQ(bell.rings, 1);
  scheduler_.UnpauseAllMethodForTarget(&target_);
  // 15 of the 30 steps had passed before the pause; the 60 paused ones don't count, so 15 remain.
  EXPECT_EQ(StepsUntil(bell.rings), 15) << "what had passed counts";

  scheduler_.UnscheduleMethod(&target_, ring);
  // Must not be swallowed by the removal just before it, and begins with a full interval.
  scheduler_.ScheduleMethod(&target_, ring, 0.5f);  // in the same step
  EXPECT_EQ(StepsUntil(bell.rings), 30);
}

TEST_F(SchedulerTest, AFailingCallStopsThisTickOnly) {
  scheduler_.CallMethodWithDelay(
      &target_, [] { throw std::runtime_error("oops"); }, 0);
  scheduler_.CallMethodWithDelay(&target_, count_, 0);
  // The error ends the first tick before count_ has its turn, but doesn't leave Step. The waiting
  // call comes in the next one.
  EXPECT_EQ(StepsUntil(calls_), 2);
}

TEST_F(SchedulerTest, OtherThreadsMayCall) {
  {
    std::vector<std::jthread> threads;
    for (int i = 0; i < 8; ++i)
      threads.emplace_back([&] {
        for (int k = 0; k < 100; ++k) scheduler_.CallMethodWithDelay(&target_, count_, 0);
      });
    // Runs calls while the threads may still be adding more. The end of the block joins them, and
    // the last step makes the remaining calls, so that 8 times 100 are neither lost nor doubled.
    world_.Step();
  }
  world_.Step();
  EXPECT_EQ(calls_, 800);
}
}  // namespace
