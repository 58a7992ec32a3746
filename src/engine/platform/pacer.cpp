/*
 * Adds up elapsed time as owed steps and hands out whole ones, keeping the fraction for the next
 * call. UntilNext tells how long to wait until a frame is due.
 */
#include "engine/platform/pacer.h"

#include "engine/time/clock.h"

namespace {
int StepsOfFrame(int frameRate) {
  // With steps of 1/60 s, a rate of 60 gives 1 step a frame and 30 gives 2.
  return std::clamp(static_cast<int>(std::lround(1 / (Clock::kStep * frameRate))), 1, Pacer::kMostSteps);
}
}  // namespace

int Pacer::StepsAfter(double seconds, int frameRate) {
  owed_ += seconds / Clock::kStep;
  if (owed_ < StepsOfFrame(frameRate)) {
    hasWaited_ = true;
    return 0;
  }
  // After a long pause the surplus is dropped: 9.3 owed steps become 4.
  if (owed_ >= kMostSteps + 1) owed_ = kMostSteps;
  const int steps = static_cast<int>(owed_);
  owed_ -= steps;
  if (!std::exchange(hasWaited_, false)) owed_ += (0.5 - owed_) * 0.05;
  return steps;
}
double Pacer::UntilNext(int frameRate) const { return std::max(0.0, StepsOfFrame(frameRate) - owed_) * Clock::kStep; }
