/*
 * Plays a display and a program that wakes up at uneven times, and checks how many steps of 1/60 s
 * the pacer gives to each frame. FramesAt passes the elapsed time to StepsAfter, waits for
 * UntilNext when no step is due, and returns the counts for the tests to judge.
 */
#include "engine/platform/pacer.h"

#include "engine/math/random.h"

namespace {
constexpr double kStep = 1.0 / 60;

// The steps of each frame within ten seconds, on a display that shows a picture at its next refresh.
std::vector<int> FramesAt(double hertz, int frameRate = 60) {
  // The same delays in every call keep the results repeatable.
  Random::Seed(1);
  Pacer pacer;
  std::vector<int> frames;
  for (double now = 0, last = 0; now < 10;) {
    const double read = now + Random::Unit() * 0.003;  // the program wakes up now earlier, now later
    const int steps = pacer.StepsAfter(read - std::exchange(last, read), frameRate);
    if (steps == 0) {
      now = read + pacer.UntilNext(frameRate);
      continue;
    }
    frames.push_back(steps);
    // Drawing takes 1 ms, then the next refresh is awaited: at 60 Hz a start at 0.002 s gives
    // floor(0.18) + 1 = 1, so 1/60 s.
    now = (std::floor((read + 0.001) * hertz) + 1) / hertz;
  }
  return frames;
}

TEST(Pacer, OneStepAFrameWhereTheDisplayAllows) {
  for (const double hertz : {59.94, 60.0, 60.2, 120.0, 1000.0}) {
    const auto frames = FramesAt(hertz);
    EXPECT_EQ(std::ranges::count(frames, 1), std::ssize(frames)) << hertz;
  }
}

TEST(Pacer, KeepsTimeAtAnyRate) {
  for (const double hertz : {24.0, 48.0, 59.94, 60.2, 75.0, 90.0, 144.0, 1000.0}) {
    const auto frames = FramesAt(hertz);
    // Ten seconds hold 600 steps, however they are spread over the frames.
    EXPECT_NEAR(std::accumulate(frames.begin(), frames.end(), 0), 600, 4) << hertz;
  }
}

TEST(Pacer, SlowsDownBehindFourSteps) {
  Pacer pacer;
  // Ten seconds would be 600 steps. Four are given and the rest is forgotten, as the next call
  // shows.
  EXPECT_EQ(pacer.StepsAfter(10, 60), 4);
  EXPECT_EQ(pacer.StepsAfter(kStep, 60), 1);
}

TEST(Pacer, DrawsLessOftenWhenAsked) {
  const auto frames = FramesAt(60, 30);
  EXPECT_EQ(std::ranges::count(frames, 2), std::ssize(frames));
  EXPECT_NEAR(static_cast<double>(frames.size()), 300, 2);
}
}  // namespace
