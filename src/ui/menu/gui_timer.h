#pragma once
#include "engine/scene/event.h"

// Counts down and tells of every whole second gone: 3, 2, 1, and 0 when it is over.
class GUITimer {
 public:
  explicit GUITimer(float seconds) : timerInSeconds_(seconds), isActive_(seconds > 0) {}
  Event<int> OnTimerChanged;
  void UpdateTimer(float deltaTime);
  bool IsActive() const { return isActive_; }
  int TimeLeft() const { return static_cast<int>(timerInSeconds_); }

 private:
  float timerInSeconds_;
  bool isActive_;
};
