/*
 * Adds up the time without a held pointer, but only while the condition set from outside holds.
 */
#pragma once
#include "core/singletons/singleton_component.h"
#include "engine/platform/input.h"

// How long the player hasn't touched the game.
class InactivityTimer : public SingletonComponent<InactivityTimer> {
 public:
  REFLECT(InactivityTimer)
  std::function<bool()> UpdateTimerCondition;  // whether the time counts now
  Event<> OnUpdateInactivityTimer;

  float InactivityTime() const { return inactivityTime_; }
  void ResetInactivityTimer() { inactivityTime_ = 0; }
  void Tick(float dt) override {
    // Without a condition, or while it says no, the time stands still but is kept; a touch doesn't
    // reset it then either.
    if (!UpdateTimerCondition || !UpdateTimerCondition()) return;
    if (Input::pointerDown) return ResetInactivityTimer();
    inactivityTime_ += dt;
    OnUpdateInactivityTimer.Raise();
  }

 private:
  float inactivityTime_ = 0;
};
