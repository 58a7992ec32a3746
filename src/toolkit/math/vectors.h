/*
 * Adds mixed-size arithmetic, single-component changes, tolerance tests, clamping and rectangle
 * scaling to the vector types. A Vec2 gets z 0 when it is raised to a Vec3, and a Vec3 loses its z
 * when lowered. Overloads lean on one another: Translate with a flat offset uses Add, the flips
 * use the setters, and the flat CompareTo uses the one for Vec3.
 */
#pragma once
#include "core/util/numbers.h"
#include "engine/math/rect.h"
#include "engine/math/vec3.h"

// Operations on vectors, component by component. Each gives a new one.

constexpr Vec2 ToVector2(Vec3 v) { return {v.x, v.y}; }
constexpr Vec3 ToVector3(Vec2 v) { return {v.x, v.y, 0}; }

// Vectors of different kinds: the result is of the first one's.
constexpr Vec3 Add(Vec3 a, Vec2 b) { return {a.x + b.x, a.y + b.y, a.z}; }
constexpr Vec3 Sub(Vec3 a, Vec2 b) { return {a.x - b.x, a.y - b.y, a.z}; }
constexpr Vec2 Add(Vec2 a, Vec3 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 Sub(Vec2 a, Vec3 b) { return {a.x - b.x, a.y - b.y}; }

constexpr Vec3 Translate(Vec3 v, float deltaX, float deltaY, float deltaZ) { return v + Vec3{deltaX, deltaY, deltaZ}; }
// The flat vector counts as lying at z 0, so deltaZ becomes the z of the result.
constexpr Vec3 Translate(Vec2 v, float deltaX, float deltaY, float deltaZ) {
  return {v.x + deltaX, v.y + deltaY, deltaZ};
}
constexpr Vec2 Translate(Vec2 v, float deltaX, float deltaY) { return v + Vec2{deltaX, deltaY}; }
constexpr Vec3 Translate(Vec3 v, Vec3 offset) { return v + offset; }
constexpr Vec3 Translate(Vec3 v, Vec2 offset) { return Add(v, offset); }
constexpr Vec2 Translate(Vec2 v, Vec2 offset) { return v + offset; }

// Keeps SetX, SetY and the flips from accepting other types that happen to have x and y.
template <class V>
concept Vector = std::is_same_v<V, Vec2> || std::is_same_v<V, Vec3>;

template <Vector V>
constexpr V SetX(V v, float x) {
  v.x = x;
  return v;
}
template <Vector V>
constexpr V SetY(V v, float y) {
  v.y = y;
  return v;
}
constexpr Vec3 SetZ(Vec3 v, float z) { return {v.x, v.y, z}; }
constexpr auto FlipX(Vector auto v) { return SetX(v, -v.x); }
constexpr auto FlipY(Vector auto v) { return SetY(v, -v.y); }
constexpr Vec3 FlipZ(Vec3 v) { return SetZ(v, -v.z); }

// Whether every component is nearer than epsilon.
inline bool CompareTo(Vec3 a, Vec3 b, float epsilon) {
  // Strictly less, so with an epsilon of 0 even equal vectors compare as different; a NaN
  // component also gives false.
  return std::abs(a.x - b.x) < epsilon && std::abs(a.y - b.y) < epsilon && std::abs(a.z - b.z) < epsilon;
}
inline bool CompareTo(Vec2 a, Vec2 b, float epsilon) { return CompareTo(ToVector3(a), ToVector3(b), epsilon); }

constexpr Vec2 Clamp(Vec2 v, float a, float b) { return {Clamp(v.x, a, b), Clamp(v.y, a, b)}; }
constexpr Vec3 Clamp(Vec3 v, float a, float b) { return {Clamp(v.x, a, b), Clamp(v.y, a, b), Clamp(v.z, a, b)}; }

// Grown from the pivot, which stays where it is.
constexpr Rect ScaleSizeBy(const Rect& rect, float scale, Vec2 pivotPoint) {
  // The rectangle from (0, 0) to (4, 2), doubled about (0, 0), ends at (8, 4); doubled about its
  // centre it runs from (-2, -1) to (6, 3). A negative scale swaps min and max.
  return {pivotPoint + (rect.min - pivotPoint) * scale, pivotPoint + (rect.max - pivotPoint) * scale};
}
constexpr Rect ScaleSizeBy(const Rect& rect, float scale) { return ScaleSizeBy(rect, scale, rect.Centre()); }
