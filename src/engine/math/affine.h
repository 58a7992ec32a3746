#pragma once
#include "engine/math/pose.h"
#include "engine/math/rect.h"

// A full 2 × 2 matrix and an offset: what drawing needs where a stretched parent carries a turned child.
struct Affine {
  Vec2 x{1, 0}, y{0, 1};  // where the unit vectors go
  Vec2 offset;

  static Affine Move(Vec2 by) { return {{1, 0}, {0, 1}, by}; }
  static Affine Turn(float degrees) { return {Vec2{1, 0}.Turned(degrees), Vec2{0, 1}.Turned(degrees), {}}; }
  static constexpr Affine Stretch(Vec2 by) { return {{by.x, 0}, {0, by.y}, {}}; }
  static Affine Of(const Pose& pose) {
    return {Vec2{pose.scale.x, 0}.Turned(pose.angle), Vec2{0, pose.scale.y}.Turned(pose.angle), pose.position};
  }

  constexpr Vec2 Direction(Vec2 v) const { return x * v.x + y * v.y; }
  constexpr Vec2 operator*(Vec2 point) const { return Direction(point) + offset; }
  constexpr Affine operator*(const Affine& inner) const {
    return {Direction(inner.x), Direction(inner.y), *this * inner.offset};
  }
  constexpr float Determinant() const { return Cross(x, y); }
  constexpr Affine Inverse() const {  // of a flat matrix: everything on the origin
    const float d = Determinant();
    if (d == 0) return {{0, 0}, {0, 0}, {}};
    Affine inverse{Vec2{y.y, -x.y} / d, Vec2{-y.x, x.x} / d, {}};
    inverse.offset = -inverse.Direction(offset);
    return inverse;
  }
};

// The upright rectangle around one that was moved, turned or stretched.
constexpr Rect BoundsOf(const Affine& place, const Rect& rect) {
  const Vec2 corner = place * rect.min;
  return Rect{corner, corner}
      .Including(place * rect.max)
      .Including(place * Vec2{rect.min.x, rect.max.y})
      .Including(place * Vec2{rect.max.x, rect.min.y});
}
