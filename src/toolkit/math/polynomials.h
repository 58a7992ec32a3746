#pragma once
#include <array>
#include <vector>

// Real roots of polynomials.
namespace CubicFunction {
// Of ax³ + bx² + cx + d, a double one once. a must not be 0.
std::vector<float> Solutions(float a, float b, float c, float d);
}  // namespace CubicFunction

namespace QuadraticFunction {
// Of x⁴ + bx³ + cx² + dx + e; the leading coefficient counts as 1. A complex root is not a number.
std::array<float, 4> Solutions(float a, float b, float c, float d, float e);
}  // namespace QuadraticFunction
