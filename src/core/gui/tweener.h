#pragma once
#include <functional>
#include <map>

#include "engine/animation/curve.h"
#include "engine/scene/component.h"

ENUM(TweenMethod, Linear, EaseIn, EaseOut, EaseInOut)
ENUM(TweenStyle, Once, Loop, PingPong)

// One animated quality of an interface element. It carries a factor from 0 (the begin state) to 1 (the
// end state) and back, shapes it and hands it to the subclass. It runs exactly while the component is
// enabled, and from wherever it stands, so a reversal midway is smooth.
class Tweener : public Component {
 public:
  using TweenCallback = std::function<void(Tweener&)>;

  TweenMethod method = TweenMethod::Linear;
  TweenStyle style = TweenStyle::Once;
  Curve animationCurve = Curve::Line(0, 0, 1, 1);  // shapes it further, with useCurve
  bool useCurve = false;
  bool ignoreTimeScale = true;
  float duration = 1;
  float scaleDuration = 1;  // set by the control that runs it
  bool steeperCurves = true;
  bool shouldSetBeginStateAtStart = false;
  bool notUsedForScreenAnimatingCondition = false;  // its control may report shown or hidden before it rests
  REFLECT(Tweener, method, style, animationCurve, useCurve, ignoreTimeScale, duration, steeperCurves,
          shouldSetBeginStateAtStart, notUsedForScreenAnimatingCondition)

  // Run there after a delay. On an inactive node they are there at once, and the callback is called.
  void SetBeginState(float delay = 0, TweenCallback callback = {}) { Run(true, delay, std::move(callback)); }
  void SetEndState(float delay = 0, TweenCallback callback = {}) { Run(false, delay, std::move(callback)); }
  void SetBeginStateImmediately();  // whether it runs stays as it is
  void SetEndStateImmediately();
  void Play(bool forward);
  void Stop() { SetEnabled(false); }
  // Called each time the factor rises past `time`. A key that is taken keeps its callback.
  void AddTimedCallback(const std::string& key, float time, TweenCallback callback);
  void RemoveTimedCallback(const std::string& key) { timedCallbacks_.erase(key); }
  void ClearAllTimedCallbacks() { timedCallbacks_.clear(); }

  bool IsRun() const { return IsEnabled(); }
  bool IsBeginStateSet() const { return !IsRun() && factor_ < kFactorEpsilon; }
  bool IsEndStateSet() const { return !IsRun() && factor_ > 1 - kFactorEpsilon; }
  bool IsReversed() const { return isReversed_; }
  float Factor() const { return factor_; }

  void OnCreate() override;
  void Animate(float dt) override;

 protected:
  virtual void TweenUpdateRuntime(float factor, bool isFinished) = 0;

 private:
  static constexpr float kFactorEpsilon = 0.001f;
  void Run(bool reversed, float delay, TweenCallback callback);
  void Sample(float value, bool isFinished);
  void CallBetween(float from, float to);

  float factor_ = 0, waiting_ = 0;  // waiting: seconds of the delay left
  float direction_ = 1;             // turned around by PingPong
  bool isReversed_ = false;
  TweenCallback onFinished_;
  std::map<std::string, std::pair<float, TweenCallback>> timedCallbacks_;
};
