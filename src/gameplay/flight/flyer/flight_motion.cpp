/*
 * Computes the flyer's motion as plain arithmetic over time. FlyingBody turns velocity and gravity
 * into the way of a step, SpeedCap eases a fast horizontal speed back to its target, and CurvedWay
 * follows a curve between two points. FreeFlight combines a SpeedCap with two gravities to
 * foretell the arc down to the road, without changing the cap.
 */
#include "gameplay/flight/flyer/flight_motion.h"

#include "core/util/common_utility.h"

// ---- FlyingBody ----
Vec2 FlyingBody::Advance(float deltaTime, float gravity) {
  const float x = velocity.x * deltaTime;
  if (isYMoveFreeze_) {
    time_ += deltaTime;
    const float t = Clamp01(time_ / duration_);
    velocity.y = Lerp(startYVelocity_, finishYVelocity_, t);
    isYMoveFreeze_ = t < 1;
    return {x, 0};
  }
  const float y = velocity.y * deltaTime + gravity * deltaTime * deltaTime / 2;
  velocity.y += gravity * deltaTime;
  return {x, y};
}
void FlyingBody::EaseYVelocity(float target, float duration) {
  isYMoveFreeze_ = true;
  time_ = 0;
  duration_ = duration;
  startYVelocity_ = velocity.y;
  finishYVelocity_ = target;
}

// ---- SpeedCap ----
void SpeedCap::Watch(float xVelocity) {
  isCrossed_ = std::abs(xVelocity) > std::abs(target);
  time_ = 0;
  start_ = xVelocity;
}
float SpeedCap::Eased(float xVelocity, float deltaTime) {
  if (!isCrossed_) return xVelocity;
  // Tested before the division below, so a decreaseTime of 0 gives the target at once.
  if (time_ >= decreaseTime) {
    isCrossed_ = false;
    return target;
  }
  const float t = time_ / decreaseTime;
  time_ += deltaTime;
  return Lerp(start_, target, t);
}
float SpeedCap::Distance(float xVelocity, float duration) const {
  if (!isCrossed_) return xVelocity * duration;
  // Sums the part still easing and the part at the cap. Easing from -5000 to -2500 in 1 s, 2 s
  // cover -5000 + 1250 - 2500 = -6250.
  const float easing = std::min(std::max(decreaseTime - time_, 0.f), duration);
  const float change = easing > 0 ? (target - start_) / decreaseTime : 0;
  return xVelocity * easing + change * easing * easing / 2 + target * (duration - easing);
}

// ---- FreeFlight ----
std::optional<float> LaterRoot(float a, float b, float c) {
  float earlier = 0, later = 0;
  return CommonUtility::SolveQuadraticEquation(a, b, c, earlier, later) ? std::optional(later) : std::nullopt;
}

void FreeFlight::Predict(const SpeedCap& cap, std::vector<Vec2>& positions) const {
  positions.clear();
  // Rising at 1500 from height 0 under -3000 takes 0.5 s to an apex of 375; the fall then starts
  // from rest.
  const float riseTime = velocity.y > 0 ? velocity.y / -risingGravity : 0;
  const float apex = from.y + velocity.y * riseTime / 2;
  const float fallVelocity = std::min(velocity.y, 0.f);
  const float fallTime = LaterRoot(fallingGravity / 2, fallVelocity, std::abs(apex)).value_or(0);
  const auto height = [&](float time) {
    if (time < riseTime) return from.y + velocity.y * time + risingGravity * time * time / 2;
    const float fall = time - riseTime;
    return apex + fallVelocity * fall + fallingGravity * fall * fall / 2;
  };
  const float landing = riseTime + fallTime;
  for (float time = 0; time < landing; time += TIME_BETWEEN_PREDICTIONS)
    positions.push_back({from.x + cap.Distance(velocity.x, time), height(time)});
  positions.push_back({from.x + cap.Distance(velocity.x, landing), 0});
}

// ---- CurvedWay ----
Vec2 CurvedWay::Advance(float deltaTime) {
  const Vec2 position = PositionIn(deltaTime);
  time_ += deltaTime;
  return position;
}
Vec2 CurvedWay::PositionIn(float seconds) const { return start_ + way_ * Progress(seconds); }
float CurvedWay::Progress(float seconds) const {
  const float t = duration_ > 0 ? Clamp01((time_ + seconds) / duration_) : 1;
  return curve_ && !curve_->IsEmpty() ? (*curve_)(t) : t;
}
void CurvedWay::MoveEnd(Vec2 by) {
  const Vec2 here = PositionIn(0), end = start_ + way_ + by;
  // Keeps the present position while the end moves: halfway along 0 to 100, a shift of 50 gives
  // start -50 and way 200, which is still 50 now and 150 at the end.
  const float left = 1 - Progress(0);
  if (left <= 0) return;
  way_ = (end - here) / left;
  start_ = end - way_;
}
