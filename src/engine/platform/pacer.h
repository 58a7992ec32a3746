#pragma once

// Turns the time that went by in a window into steps: at most 4 at once, then the game slows down.
class Pacer {
 public:
  static constexpr int kMostSteps = 4;
  int StepsAfter(double seconds, int frameRate);  // 0: too early for a frame
  double UntilNext(int frameRate) const;          // seconds

 private:
  // In steps. Half a one in hand, so that a clock that trembles doesn't give none now and two next time.
  double owed_ = 0.5;
};
