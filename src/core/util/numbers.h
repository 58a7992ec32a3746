#pragma once
#include <algorithm>
#include <cmath>
#include <limits>

// Small operations on numbers.

// The lower bound is asked first and holds when the two are crossed, where std::clamp is undefined.
template <class T>
constexpr T Clamp(const T& value, const T& min, const T& max) {
  return value < min ? min : max < value ? max : value;
}

// Without what follows the given number of decimal places, towards zero; a negative one cuts tens, hundreds…
inline float Cut(float value, int tail) {
  const float scale = std::pow(10.f, static_cast<float>(tail));
  if (scale == 0) return 0;
  const float scaled = value * scale;
  return std::isfinite(scaled) ? std::trunc(scaled) / scale : value;
}

// Up to the rounding of calculations.
inline bool IsNear(float x, float y) {
  constexpr float kSmallest = 8 * std::numeric_limits<float>::denorm_min();
  return std::abs(x - y) < std::max(1e-6f * std::max(std::abs(x), std::abs(y)), kSmallest);
}

constexpr bool IsEven(int value) { return (value & 1) == 0; }
constexpr bool IsOdd(int value) { return !IsEven(value); }
