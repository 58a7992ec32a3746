/*
 * Computes eased progress from a few basic shapes that start slowly, each written only in its "in"
 * form. Out and InOut derive the other two forms by mirroring, and Eased clamps the time and picks
 * the combination.
 */
#include "engine/animation/ease.h"

#include "engine/math/vec2.h"

namespace {
constexpr float kPi = 3.14159265f;
float Sine(float t) { return 1 - std::cos(t * kPi / 2); }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return t * t * t * t; }
float Quint(float t) { return t * t * t * t * t; }
// The factors differ by 1, so it ends at 1; on the way it dips below 0, to about -0.088 at t =
// 0.5.
float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }
float Elastic(float t) {
  // At 0 the formula alone would give about -0.0005, so both ends are returned as they are.
  return t <= 0 || t >= 1 ? t : -std::pow(2.f, 10 * t - 10) * std::sin((t * 10 - 10.75f) * 2 * kPi / 3);
}
float Bounce(float t) {
  constexpr float n = 7.5625f, d = 2.75f;
  const float u = 1 - t;
  // Neighbouring arcs both touch 0 where they meet: at u = 1 / d the first gives 1 - 1 and the
  // second 1 - (0.25 + 0.75).
  const auto arc = [&](float centre, float floor) { return 1 - (n * (u - centre / d) * (u - centre / d) + floor); };
  if (u < 1 / d) return arc(0, 0);
  if (u < 2 / d) return arc(1.5f, 0.75f);
  if (u < 2.5f / d) return arc(2.25f, 0.9375f);
  return arc(2.625f, 0.984375f);
}

using Shape = float (*)(float);
// Turns the shape about its middle: Quad at 0.5 gives 0.25, its Out form 0.75.
float Out(Shape in, float t) { return 1 - in(1 - t); }
// Each half covers half the time and half the way, and both meet at 0.5: with Quad, 0.25 gives
// 0.125 and 0.75 gives 0.875.
float InOut(Shape in, float t) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; }
}  // namespace

float Eased(Ease ease, float t) {
  t = Clamp01(t);
  switch (ease) {
    case Ease::linear:
      return t;
    case Ease::sineIn:
      return Sine(t);
    case Ease::sineOut:
      return Out(Sine, t);
    case Ease::sineInOut:
      return InOut(Sine, t);
    case Ease::quadIn:
      return Quad(t);
    case Ease::quadOut:
      return Out(Quad, t);
    case Ease::quadInOut:
      return InOut(Quad, t);
    case Ease::cubicIn:
      return Cubic(t);
    case Ease::cubicOut:
      return Out(Cubic, t);
    case Ease::cubicInOut:
      return InOut(Cubic, t);
    case Ease::quartIn:
      return Quart(t);
    case Ease::quartOut:
      return Out(Quart, t);
    case Ease::quartInOut:
      return InOut(Quart, t);
    case Ease::quintIn:
      return Quint(t);
    case Ease::quintOut:
      return Out(Quint, t);
    case Ease::quintInOut:
      return InOut(Quint, t);
    case Ease::backIn:
      return Back(t);
    case Ease::backOut:
      return Out(Back, t);
    case Ease::backInOut:
      return InOut(Back, t);
    case Ease::elasticIn:
      return Elastic(t);
    case Ease::elasticOut:
      return Out(Elastic, t);
    case Ease::elasticInOut:
      return InOut(Elastic, t);
    case Ease::bounceIn:
      return Bounce(t);
    case Ease::bounceOut:
      return Out(Bounce, t);
    case Ease::bounceInOut:
      return InOut(Bounce, t);
    case Ease::step:
      return t < 1 ? 0.f : 1.f;
  }
  return t;
}
