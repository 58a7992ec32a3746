#pragma once
#include "engine/math/vec2.h"

// For what has a depth: curves in space, and what outside programs send. The scene itself is flat.
struct Vec3 {
  float x = 0, y = 0, z = 0;
  REFLECT(Vec3, x, y, z)

  constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
  constexpr bool operator==(const Vec3&) const = default;
  constexpr float LengthSquared() const { return x * x + y * y + z * z; }
  float Length() const { return std::hypot(x, y, z); }
};
