#pragma once

// Turns the time that went by in a window into steps: at most 4 at once, then the game slows down.
class Pacer {
 public:
  static constexpr int kMostSteps = 4;
  int StepsAfter(double seconds, int frameRate);  // 0: too early for a frame
  double UntilNext(int frameRate) const;          // seconds

 private:
  double owed_ = 0.5;  // steps
  // Where the display alone sets the pace, what is owed is drawn towards a half: one of about 60 Hz then
  // gets one step a frame, though neither its rate nor the clock's readings are exact.
  bool hasWaited_ = false;
};
