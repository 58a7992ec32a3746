#pragma once
#include "core/gui/gui_control.h"
#include "core/gui/tweens.h"

// Draws the player's eye: while it is shown its node bounces, once or again and again with pauses between.
class GUIBounceControl : public GUIControl {
 public:
  bool loopBounce = false;
  float startDelay = 0, middleDelay = 0;
  bool randomMiddleDelay = false;
  float randomMiddleDelayPercent = 0;  // of the pause, how far it may differ in all
  float duration = 1;
  float bounceSessionTime = 0, bounceSessionDelay = 0;  // after so many seconds of bouncing, a longer pause
  REFLECT(GUIBounceControl, loopBounce, startDelay, middleDelay, randomMiddleDelay, randomMiddleDelayPercent, duration,
          bounceSessionTime, bounceSessionDelay)

  void Play();
  void Stop(bool immediately);  // else the bounce that runs may end
  bool IsBouncing() const { return isBouncing_; }

  using GUIControl::Hide;
  using GUIControl::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void Tick(float dt) override;

 private:
  void Bounce(float delay);
  void BounceEnded();
  float NextDelay();
  Ref<TweenScale> bounceTween_;
  bool isBouncing_ = false;
  float sessionTime_ = 0;
};
