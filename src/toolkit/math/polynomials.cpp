/*
 * Finds roots in closed form, working in double and returning float. CubicRoots takes a cubic with
 * leading coefficient 1 and uses cosines or a cube root, depending on the discriminant. The
 * quartic either reduces to a quadratic in a square or uses one root of a helper cubic to split
 * into two quadratics. Near-zero tests are relative to the size of the terms, so repeated roots
 * survive rounding.
 */
#include "toolkit/math/polynomials.h"

#include <numbers>

namespace {
constexpr double kRounding = 1e-6;  // what coefficients of single precision leave of a zero

bool IsNothing(double value, double scale) { return std::abs(value) <= kRounding * std::abs(scale); }
// Of a value that came from terms as large as the scale: a double root mustn't turn complex by rounding.
double Root(double value, double scale) { return IsNothing(value, scale) ? 0 : std::sqrt(value); }

std::vector<double> CubicRoots(double b, double c, double d) {  // of x³ + bx² + cx + d
  const double q = (b * b - 3 * c) / 9, r = (2 * b * b * b - 9 * b * c + 27 * d) / 54, shift = b / 3;
  const double q3 = q * q * q, discriminant = r * r - q3;
  const bool isDouble = IsNothing(discriminant, std::max(r * r, std::abs(q3)));
  if (discriminant < 0 && !isDouble) {
    constexpr double kThird = 2 * std::numbers::pi / 3;
    // Three different real roots. The angle is at most a third of pi, so the first root is the
    // smallest.
    const double angle = std::acos(r / std::sqrt(q3)) / 3, size = -2 * std::sqrt(q);
    return {size * std::cos(angle) - shift, size * std::cos(angle + kThird) - shift,
            size * std::cos(angle - kThird) - shift};
  }
  // Both terms under the cube root are positive, so nothing cancels. x³ - 3x + 2 has q = r = 1 and
  // a = -1, which gives the root -2 and the double root 1.
  const double a = -std::copysign(std::cbrt(std::abs(r) + (isDouble ? 0 : std::sqrt(discriminant))), r);
  // A triple root, caught before the division by a.
  if (a == 0) return {-shift};
  if (isDouble) return {2 * a - shift, -a - shift};
  return {a + q / a - shift};
}
}  // namespace

std::vector<float> CubicFunction::Solutions(float a, float b, float c, float d) {
  const double lead = a;
  std::vector<float> solutions;
  for (const double root : CubicRoots(b / lead, c / lead, d / lead)) solutions.push_back(static_cast<float>(root));
  return solutions;
}

std::array<float, 4> QuadraticFunction::Solutions(float, float b0, float c0, float d0, float e0) {
  const double b = b0, c = c0, d = d0, e = e0, shift = b / 4;
  const auto roots = [&](double first, double second, double third, double fourth) {
    return std::array{static_cast<float>(first - shift), static_cast<float>(second - shift),
                      static_cast<float>(third - shift), static_cast<float>(fourth - shift)};
  };
  const double f = b * b * b / 8 - b * c / 2 + d;
  if (IsNothing(f, std::max({std::abs(b * b * b / 8), std::abs(b * c / 2), std::abs(d)}))) {
    // Symmetric about -b/4: a quadratic of the square of the distance from there.
    const double p = c - 3 * b * b / 8, r = e - b * d / 4 + b * b * c / 16 - 3 * b * b * b * b / 256;
    // Root gives NaN for a value clearly below zero, which marks a complex root. x⁴ - 5x² + 4 has
    // p = -5, r = 4 and s = 3, so outer is 2 and inner is 1.
    const double s = Root(p * p - 4 * r, p * p), scale = std::max(std::abs(p), b * b);
    const double outer = Root((s - p) / 2, scale), inner = Root((-p - s) / 2, scale);
    return roots(outer, -outer, inner, -inner);
  }
  const double y = CubicRoots(-c, b * d - 4 * e, -(d * d + (b * b - 4 * c) * e)).front();
  // For the roots 1, 2, 3 and -6, y is -16, w is 3 and k is 40; right is then 1 and left is 9. A w
  // of 0 would go with an f of 0, which the branch above has dealt with.
  const double p = b * b / 4 - c, q = b * b / 2 - c, w = std::sqrt(p + y), k = 2 * f / w;
  const double scale = std::max({std::abs(q), std::abs(y), std::abs(k)});
  const double right = Root(q - y - k, scale), left = Root(q - y + k, scale);
  return roots((w + right) / 2, (w - right) / 2, (-w + left) / 2, (-w - left) / 2);
}
