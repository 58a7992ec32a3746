/*
 * Advances a tween while its component is enabled. Run sets the delay, callback and direction, and
 * Play enables the component; Animate then moves the factor, and Sample eases it for the subclass.
 * A tween of style Once ends by disabling itself and calling back, while Loop and PingPong go on
 * until stopped.
 */
#include "core/gui/tweener.h"

#include "engine/scene/node.h"
#include "engine/time/waits.h"

void Tweener::OnCreate() {
  if (shouldSetBeginStateAtStart) SetBeginStateImmediately();
  SetEnabled(false);  // until it is started
}

void Tweener::Run(bool reversed, float delay, TweenCallback callback) {
  if (!GetNode().IsActiveInTree()) {
    if (reversed)
      SetBeginStateImmediately();
    else
      SetEndStateImmediately();
    if (callback) callback(*this);
    return;
  }
  waiting_ = delay;
  // A run that is cut short by a new one loses its callback uncalled.
  onFinished_ = std::move(callback);
  direction_ = 1;
  Play(!reversed);
}
void Tweener::Play(bool forward) {
  isReversed_ = !forward;
  SetEnabled(true);
}
void Tweener::AddTimedCallback(const std::string& key, float time, TweenCallback callback) {
  if (!key.empty() && callback) timedCallbacks_.try_emplace(key, time, std::move(callback));
}
void Tweener::CallBetween(float from, float to) {
  for (const auto& [key, timed] : std::map(timedCallbacks_))  // they may add and remove some
    if (from < timed.first && timed.first <= to) timed.second(*this);
}
void Tweener::SetBeginStateImmediately() {
  factor_ = 0;
  Sample(0, true);
}
void Tweener::SetEndStateImmediately() {
  factor_ = 1;
  Sample(1, true);
}

void Tweener::Animate(float dt) {
  if (ignoreTimeScale) dt = Clock::Main().UnscaledStep();
  if (waiting_ > static_cast<float>(kTimeTolerance)) {
    waiting_ -= dt;
    return;
  }
  const float length = duration * scaleDuration, before = factor_;
  constexpr float kAtOnce = 10000;
  // With a length of 2 seconds, a step of 0.5 moves the factor by 0.25. A length of zero makes the
  // step so large that an ordinary frame reaches the end.
  factor_ += dt * (length > 0 ? 1 / length : kAtOnce) * (isReversed_ ? -direction_ : direction_);
  if (!timedCallbacks_.empty()) CallBetween(before, factor_);
  const bool isOutside =
      factor_ > 1 - static_cast<float>(kTimeTolerance) || factor_ < static_cast<float>(kTimeTolerance);
  if (style == TweenStyle::Loop && (factor_ > 1 || factor_ < 0)) factor_ -= std::floor(factor_);
  if (style == TweenStyle::PingPong && (factor_ > 1 || factor_ < 0)) {
    // Overshoot is reflected: 1.2 becomes 0.8 and -0.3 becomes 0.3.
    factor_ = factor_ > 1 ? 1 - (factor_ - std::floor(factor_)) : -factor_ - std::floor(-factor_);
    direction_ = -direction_;
  }
  // Being near an end isn't enough, it must be the end the run heads for; else a forward run that
  // has barely left 0 would finish there.
  if (style != TweenStyle::Once || !isOutside || (factor_ < 0.5f) != isReversed_) return Sample(factor_, false);
  factor_ = isReversed_ ? 0.f : 1.f;
  Sample(factor_, true);
  SetEnabled(false);
  // The callback is taken out before it is called, and the component is already disabled, so it
  // can start a new run with a callback of its own.
  if (const auto finished = std::exchange(onFinished_, {})) finished(*this);
}

void Tweener::Sample(float value, bool isFinished) {
  constexpr float kPi = 3.14159265f;
  float v = Clamp01(value);
  if (method == TweenMethod::EaseIn) {
    v = 1 - std::sin(kPi / 2 * (1 - v));
    if (steeperCurves) v *= v;
  } else if (method == TweenMethod::EaseOut) {
    v = std::sin(kPi / 2 * v);
    if (steeperCurves) v = 1 - (1 - v) * (1 - v);
  } else if (method == TweenMethod::EaseInOut) {
    v -= std::sin(2 * kPi * v) / (2 * kPi);
    if (steeperCurves) {
      const float c = 2 * v - 1, rest = 1 - std::abs(c);
      v = (c < 0 ? -1.f : 1.f) * (1 - rest * rest) * 0.5f + 0.5f;
    }
  }
  if (useCurve) v = animationCurve(v);
  TweenUpdateRuntime(v, isFinished);
}
