/*
 * Takes frame time off a countdown and raises an event whenever a whole second has gone or the
 * time is up.
 */
#include "ui/menu/gui_timer.h"

#include <algorithm>

void GUITimer::UpdateTimer(float deltaTime) {
  if (timerInSeconds_ <= 0 || !isActive_) return;
  const int before = TimeLeft();
  timerInSeconds_ = std::max(0.f, timerInSeconds_ - deltaTime);
  isActive_ = timerInSeconds_ > 0;
  // TimeLeft rounds down, so the old value is the one to tell: going from 3.0 to 2.9 raises 3, and
  // reaching zero raises 0.
  if (!isActive_ || TimeLeft() != before) OnTimerChanged.Raise(isActive_ ? before : 0);
}
