/*
 * A colour as four floats whose arithmetic works on alpha as on the rest and clamps nothing, so
 * sums and differences may leave the range until Hex cuts them back.
 */
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/reflect/reflect.h"

// Straight (not premultiplied) alpha; components from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  REFLECT(Color, r, g, b, a)

  constexpr Color operator+(Color o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
  constexpr Color operator-(Color o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
  constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
  constexpr Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr bool operator==(const Color&) const = default;
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

  // "#RRGGBB" or "#RRGGBBAA"; throws std::invalid_argument for anything else.
  static Color FromText(std::string_view text);
  // Alpha is left out when it rounds to 255: 0.999 is written as opaque.
  std::string Hex() const;
};
