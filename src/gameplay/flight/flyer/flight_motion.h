#pragma once
#include <optional>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/math/vec2.h"

// The pieces of the flyer's ways through the air, without a world.

// A velocity under gravity. After some bounces the height is kept for a moment, while the vertical speed
// eases to the bounce's.
class FlyingBody {
 public:
  Vec2 velocity;

  Vec2 Advance(float deltaTime, float gravity);  // the way of this step
  void EaseYVelocity(float target, float duration);
  void Release() { isYMoveFreeze_ = false; }
  bool IsYMoveFreeze() const { return isYMoveFreeze_; }
  float ComingYVelocity() const { return isYMoveFreeze_ ? finishYVelocity_ : velocity.y; }

 private:
  bool isYMoveFreeze_ = false;
  float time_ = 0, duration_ = 0, startYVelocity_ = 0, finishYVelocity_ = 0;
};

// The horizontal speed that the flyer eases back to after a faster bounce.
class SpeedCap {
 public:
  float target;        // never positive
  float decreaseTime;  // seconds from the bounce's speed to the cap
  explicit SpeedCap(float cap = 0, float seconds = 0) : target(cap), decreaseTime(seconds) {}

  void Watch(float xVelocity);  // after a bounce
  float Eased(float xVelocity, float deltaTime);
  float Distance(float xVelocity, float duration) const;  // along x, within so many seconds from now

 private:
  bool isCrossed_ = false;
  float time_ = 0, start_ = 0;
};

// A free flight from here to the next landing on the road.
struct FreeFlight {
  static constexpr float TIME_BETWEEN_PREDICTIONS = 0.1f;
  Vec2 from, velocity;
  float risingGravity = 0, fallingGravity = 0;
  // Where it will be each 0.1 s, and where it lands.
  void Predict(const SpeedCap& cap, std::vector<Vec2>& positions) const;
};

// The later time at which a·t² + b·t + c is 0; nothing when it never is.
std::optional<float> LaterRoot(float a, float b, float c);

// A way along a curve within a given time; without a curve it is even.
class CurvedWay {
 public:
  CurvedWay() = default;
  CurvedWay(Vec2 from, Vec2 way, float seconds, const Curve& shape)
      : start_(from), way_(way), duration_(seconds), curve_(&shape) {}
  Vec2 Advance(float deltaTime);  // where it is then
  Vec2 PositionIn(float seconds) const;
  bool IsOver() const { return time_ >= duration_; }
  void End() { time_ = duration_; }
  void MoveEnd(Vec2 by);  // what is left of the way leads there

 private:
  float Progress(float seconds) const;
  Vec2 start_, way_;
  float time_ = 0, duration_ = 0;
  const Curve* curve_ = nullptr;
};
