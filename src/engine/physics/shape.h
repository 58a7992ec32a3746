#pragma once
#include <array>
#include <span>

#include "engine/math/affine.h"
#include "engine/math/rect.h"

// A convex polygon with rounded corners: a point is a circle, a segment a capsule.
struct Shape {
  static constexpr int kMaxCorners = 8;
  std::array<Vec2, kMaxCorners> corners;
  int count = 0;
  float radius = 0;

  std::span<const Vec2> Corners() const { return {corners.data(), static_cast<std::size_t>(count)}; }
  Vec2 Centre() const;
  Rect Bounds() const;

  static Shape Circle(Vec2 centre, float radius) { return {{centre}, 1, radius}; }
  // A capsule as tall as `size` when upright, as wide when lying.
  static Shape Capsule(Vec2 size, bool upright);
  static Shape Box(Vec2 size);
  Shape Moved(const Affine& place) const;  // corners only: the radius is not scaled
};

struct ClosestPair {
  Vec2 onFirst, onSecond;
  float distance = 0;  // 0 when they overlap; the points then mean little
};
ClosestPair ClosestPoints(const Shape& first, const Shape& second);

// The point on the surface nearest to `point`, also from within.
Vec2 NearestSurfacePoint(const Shape& shape, Vec2 point);
bool Contains(const Shape& shape, Vec2 point);

// The share of `motion` after which the moving shape touches the other: 0 when they overlap already,
// above 1 when they never meet on the way.
inline constexpr float kNoContact = 2;
float TimeOfContact(const Shape& moving, Vec2 motion, const Shape& other);
