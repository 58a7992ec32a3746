#include "engine/animation/curve.h"

#include "engine/animation/ease.h"

Curve Curve::Line(float fromTime, float from, float toTime, float to) {
  const float slope = (to - from) / (toTime - fromTime);
  return Curve({{fromTime, from, slope, slope}, {toTime, to, slope, slope}});
}

Curve Curve::FromText(std::string_view easeName) {
  const auto ease = ValueOf<Ease>(easeName);
  if (!ease) throw std::invalid_argument("no ease is called \"" + std::string(easeName) + "\"");
  constexpr int kKeys = 33;
  constexpr float kStep = 1.f / (kKeys - 1);
  Curve curve;
  for (int i = 0; i < kKeys; ++i) {
    const float t = static_cast<float>(i) * kStep, d = kStep / 64;
    const float slope = (Eased(*ease, t + d) - Eased(*ease, t - d)) / (std::min(t + d, 1.f) - std::max(t - d, 0.f));
    curve.keys.push_back({t, Eased(*ease, t), slope, slope});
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
  const float span = b.time - a.time, t = (time - a.time) / span;
  const float t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * span * b.in;
}
