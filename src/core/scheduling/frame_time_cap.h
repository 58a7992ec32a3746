#pragma once
#include "engine/time/task.h"

// Lets a frame be drawn when pieces of work have followed each other for too long without one.
class FrameTimeCap {
 public:
  explicit FrameTimeCap(int maxMillisecondsPerFrame);
  Task<> WaitIfNecessary();

 private:
  const double budget_;  // seconds
  double since_;         // the start, or the latest wait
  std::uint64_t lastFrame_;
};
