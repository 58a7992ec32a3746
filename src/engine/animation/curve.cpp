/*
 * Evaluates curves as cubic Hermite pieces between neighbouring keys, and builds them from a line
 * or by sampling a named ease.
 */
#include "engine/animation/curve.h"

#include "engine/animation/ease.h"

Curve Curve::Line(float fromTime, float from, float toTime, float to) {
  const float slope = (to - from) / (toTime - fromTime);
  return Curve({{fromTime, from, slope, slope}, {toTime, to, slope, slope}});
}

Curve Curve::FromText(std::string_view easeName) {
  const auto ease = ValueOf<Ease>(easeName);
  if (!ease) throw std::invalid_argument("no ease is called \"" + std::string(easeName) + "\"");
  if (*ease == Ease::linear) return Linear();
  // At time 1 the lookup passes both keys there and returns the last value, 1; before that the
  // flat piece gives 0.
  if (*ease == Ease::step) return Curve({{0, 0}, {1, 0}, {1, 1}});
  // 88 is 8 times 11, so each eleventh falls exactly on a key.
  constexpr int kSteps = 88;  // the kinks of a bounce lie at elevenths
  constexpr float kNear = 1e-3f;
  Curve curve;
  for (int i = 0; i <= kSteps; ++i) {
    const float t = static_cast<float>(i) / kSteps, value = Eased(*ease, t);
    // The slope is measured on each side separately, so a kink keeps its two different tangents.
    curve.keys.push_back(
        {t, value, (value - Eased(*ease, t - kNear)) / kNear, (Eased(*ease, t + kNear) - value) / kNear});
  }
  return curve;
}

std::string Curve::Problem() const {
  return std::ranges::is_sorted(keys, {}, &Key::time) ? "" : "the keys of a curve must be in order of time";
}

float Curve::operator()(float time) const {
  if (keys.empty()) return 0;
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const Key &a = *(next - 1), &b = *next;
  // upper_bound leaves a.time <= time < b.time, so the span is never zero, even with keys at equal
  // times.
  const float span = b.time - a.time, t = (time - a.time) / span;
  const float t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * span * b.in;
}
