#pragma once
#include <vector>

#include "engine/math/vec3.h"

// Points on Bézier curves, at t from 0 to 1. A whole curve is that many points in equal steps of t; the last is its
// end, and its start is left out.
namespace Bezier {
Vec3 GetLinearPoint(Vec3 start, Vec3 end, float t);
Vec3 GetQuadraticPoint(Vec3 start, Vec3 end, Vec3 pivot, float t);
Vec3 GetCubicPoint(Vec3 start, Vec3 end, Vec3 pivot1, Vec3 pivot2, float t);

std::vector<Vec3> GetLinearCurve(Vec3 start, Vec3 end, int pointsCount);
std::vector<Vec3> GetQuadraticCurve(Vec3 start, Vec3 end, Vec3 pivot, int pointsCount);
// Bent sideways in the x-y plane, by that many halves of its length.
std::vector<Vec3> GetQuadraticCurve(Vec3 start, Vec3 end, float curviness, int pointsCount);
std::vector<Vec3> GetCubicCurve(Vec3 start, Vec3 end, Vec3 pivot1, Vec3 pivot2, int points);
}  // namespace Bezier
