/*
 * Evaluates Bézier curves as weighted sums of their points and samples them into lists. The curve
 * functions wrap a point function in a lambda and leave the stepping to Curve. Two of them fall
 * back to a simpler curve when there is nothing to bend or the pivots coincide.
 */
#include "toolkit/math/bezier.h"

#include "toolkit/math/vectors.h"

namespace {
template <class Point>
std::vector<Vec3> Curve(int count, Point pointAt) {
  if (count < 0) throw std::invalid_argument("a curve of fewer than no points");
  std::vector<Vec3> points(static_cast<std::size_t>(count));
  // With a count of 4, t takes 0.25, 0.5, 0.75 and 1. For 0 the step is infinite, but the loop
  // never uses it.
  const float step = 1 / static_cast<float>(count);
  for (int i = 0; i < count; ++i) points[static_cast<std::size_t>(i)] = pointAt(step * static_cast<float>(i + 1));
  return points;
}
}  // namespace

Vec3 Bezier::GetLinearPoint(Vec3 start, Vec3 end, float t) { return start + (end - start) * t; }
Vec3 Bezier::GetQuadraticPoint(Vec3 start, Vec3 end, Vec3 pivot, float t) {
  const float u = 1 - t;
  return start * (u * u) + pivot * (2 * u * t) + end * (t * t);
}
Vec3 Bezier::GetCubicPoint(Vec3 start, Vec3 end, Vec3 pivot1, Vec3 pivot2, float t) {
  const float u = 1 - t;
  return start * (u * u * u) + pivot1 * (3 * u * u * t) + pivot2 * (3 * u * t * t) + end * (t * t * t);
}

std::vector<Vec3> Bezier::GetLinearCurve(Vec3 start, Vec3 end, int pointsCount) {
  return Curve(pointsCount, [&](float t) { return GetLinearPoint(start, end, t); });
}
std::vector<Vec3> Bezier::GetQuadraticCurve(Vec3 start, Vec3 end, Vec3 pivot, int pointsCount) {
  return Curve(pointsCount, [&](float t) { return GetQuadraticPoint(start, end, pivot, t); });
}
std::vector<Vec3> Bezier::GetQuadraticCurve(Vec3 start, Vec3 end, float curviness, int pointsCount) {
  const Vec2 middle = ToVector2(start + (end - start) * 0.5f);
  const Vec2 half = middle - ToVector2(end);
  if (curviness == 0 || half == Vec2{}) return GetLinearCurve(start, end, pointsCount);  // no side to bend to
  // The pivot lies off the middle along half, turned by a quarter. From (0, 0) to (4, 0) with
  // curviness 1, half is (-2, 0), bend is 0.5 * 4 / 2 = 1 and the pivot is (2, -2), so the curve
  // passes through (2, -1).
  const float bend = 0.5f * (start - end).Length() * curviness / half.Length();
  return GetQuadraticCurve(start, end, {middle.x - half.y * bend, middle.y + half.x * bend, 0}, pointsCount);
}
std::vector<Vec3> Bezier::GetCubicCurve(Vec3 start, Vec3 end, Vec3 pivot1, Vec3 pivot2, int points) {
  // Pivots closer than 0.00001 count as one.
  if ((pivot1 - pivot2).LengthSquared() < 1e-10f) return GetQuadraticCurve(start, end, pivot1, points);
  return Curve(points, [&](float t) { return GetCubicPoint(start, end, pivot1, pivot2, t); });
}
