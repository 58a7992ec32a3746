/*
 * An axis-aligned rectangle kept as two corners, with the tests and the growing that bounds checks
 * need. Nothing here sorts the corners, so whoever fills them in must keep min at or below max on
 * both axes.
 */
#pragma once
#include <algorithm>

#include "engine/math/vec2.h"

// An upright rectangle; y points up, so `min` is the lower left corner.
struct Rect {
  Vec2 min, max;
  REFLECT(Rect, min, max)

  static constexpr Rect At(Vec2 centre, Vec2 size) { return {centre - size * 0.5f, centre + size * 0.5f}; }
  constexpr Vec2 Size() const { return max - min; }
  constexpr Vec2 Centre() const { return (min + max) * 0.5f; }
  constexpr float Width() const { return max.x - min.x; }
  constexpr float Height() const { return max.y - min.y; }
  constexpr bool Contains(Vec2 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
  constexpr bool Overlaps(const Rect& o) const {
    // Edges count: rectangles that merely touch overlap.
    return min.x <= o.max.x && o.min.x <= max.x && min.y <= o.max.y && o.min.y <= max.y;
  }
  // std::clamp is undefined when min exceeds max.
  constexpr Vec2 Nearest(Vec2 p) const { return {std::clamp(p.x, min.x, max.x), std::clamp(p.y, min.y, max.y)}; }
  constexpr Rect Grown(float by) const { return {min - Vec2{by, by}, max + Vec2{by, by}}; }
  constexpr Rect Including(Vec2 p) const {
    return {{std::min(min.x, p.x), std::min(min.y, p.y)}, {std::max(max.x, p.x), std::max(max.y, p.y)}};
  }
  constexpr bool operator==(const Rect&) const = default;
};
