#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/math/vec3.h"

// A place on a grid.
struct Vector2i {
  int x = 0, y = 0;

  static const Vector2i zero, one, left, right, up, down;

  constexpr Vector2i operator+(Vector2i o) const { return {x + o.x, y + o.y}; }
  constexpr bool operator==(const Vector2i&) const = default;
  constexpr Vec3 ConvertToV3() const { return {static_cast<float>(x), static_cast<float>(y), 0}; }
  // In steps along the grid.
  static constexpr int Distance(Vector2i p, Vector2i q) {
    const auto apart = [](int a, int b) { return a < b ? b - a : a - b; };
    return apart(p.x, q.x) + apart(p.y, q.y);
  }

  std::string ToString() const;  // "3  -4"
  // Zero for anything but two numbers with blanks between; a part that is no number is 0.
  static Vector2i FromString(std::string_view text);
};
inline constexpr Vector2i Vector2i::zero{}, Vector2i::one{1, 1}, Vector2i::left{-1, 0}, Vector2i::right{1, 0},
    Vector2i::up{0, 1}, Vector2i::down{0, -1};

template <>
struct std::hash<Vector2i> {
  std::size_t operator()(Vector2i v) const { return static_cast<std::size_t>(v.x ^ v.y); }
};
