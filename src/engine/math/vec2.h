/*
 * A vector in the plane and the small functions around it. Angles are degrees at the interface and
 * become radians just for the trigonometric calls. Turned, Angle and the sign of Cross share one
 * sense of rotation, counter-clockwise.
 */
#pragma once
#include <cmath>

#include "engine/reflect/reflect.h"

inline constexpr float kDegrees = 57.29577951308232f;  // in one radian

struct Vec2 {
  float x = 0, y = 0;
  REFLECT(Vec2, x, y)

  constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
  constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
  constexpr Vec2 operator-() const { return {-x, -y}; }
  constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
  constexpr Vec2 operator*(float f) const { return {x * f, y * f}; }
  constexpr Vec2 operator/(float f) const { return {x / f, y / f}; }
  constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
  constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
  constexpr Vec2& operator*=(float f) { return *this = *this * f; }
  constexpr bool operator==(const Vec2&) const = default;

  float Length() const { return std::hypot(x, y); }
  // Spares the square root, which also lets it be constexpr.
  constexpr float LengthSquared() const { return x * x + y * y; }
  // The same direction with length 1; zero stays zero.
  Vec2 Normalized() const {
    const float length = Length();
    return length > 0 ? *this / length : Vec2{};
  }
  Vec2 Turned(float degrees) const {
    const float c = std::cos(degrees / kDegrees), s = std::sin(degrees / kDegrees);
    return {x * c - y * s, x * s + y * c};
  }
  // Degrees, counter-clockwise from the x axis.
  float Angle() const { return std::atan2(y, x) * kDegrees; }
};
constexpr Vec2 operator*(float f, Vec2 v) { return v * f; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
// Positive when b points counter-clockwise of a: (1, 0) and (0, 1) give 1. Zero when they are
// parallel or one of them is zero.
constexpr float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }

// NaN fails both comparisons and comes back unchanged.
constexpr float Clamp01(float t) { return t < 0 ? 0 : t > 1 ? 1 : t; }
template <class T>
constexpr T Lerp(const T& from, const T& to, float t) {
  // t is not clamped: 1.5 goes half the distance beyond `to`.
  return from + (to - from) * t;
}
