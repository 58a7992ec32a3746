#include "engine/platform/pacer.h"

#include "engine/time/clock.h"

namespace {
int StepsOfFrame(int frameRate) {
  return std::clamp(static_cast<int>(std::lround(1 / (Clock::kStep * frameRate))), 1, Pacer::kMostSteps);
}
}  // namespace

int Pacer::StepsAfter(double seconds, int frameRate) {
  // A display near 60 Hz gets exactly one step a frame.
  constexpr double kNear = 0.1;
  const double passed = seconds / Clock::kStep, whole = std::round(passed);
  owed_ += whole > 0 && std::abs(passed - whole) < kNear ? whole : passed;
  if (owed_ < StepsOfFrame(frameRate)) return 0;
  if (owed_ >= kMostSteps + 1) owed_ = kMostSteps + 0.5;
  const int steps = static_cast<int>(owed_);
  owed_ -= steps;
  return steps;
}
double Pacer::UntilNext(int frameRate) const { return std::max(0.0, StepsOfFrame(frameRate) - owed_) * Clock::kStep; }
