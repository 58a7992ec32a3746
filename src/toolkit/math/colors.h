#pragma once
#include "core/util/numbers.h"
#include "engine/math/color.h"
#include "engine/math/vec2.h"

// Operations on colours, with components from 0 to 1 and with bytes. Each gives a new colour.

struct Color32 {
  std::uint8_t r = 0, g = 0, b = 0, a = 0;
  constexpr bool operator==(const Color32&) const = default;
};
Color32 ToColor32(const Color& color);  // to the nearest
constexpr Color ToColor(Color32 color) { return {color.r / 255.f, color.g / 255.f, color.b / 255.f, color.a / 255.f}; }

// 0xAARRGGBB.
constexpr std::uint32_t ToUInt(Color32 c) {
  return std::uint32_t{c.a} << 24 | std::uint32_t{c.r} << 16 | std::uint32_t{c.g} << 8 | c.b;
}
constexpr std::int32_t ToInt(Color32 c) { return static_cast<std::int32_t>(ToUInt(c)); }
constexpr Color32 ToColor32(std::uint32_t packed) {
  const auto byte = [=](int shift) { return static_cast<std::uint8_t>(packed >> shift); };
  return {byte(16), byte(8), byte(0), byte(24)};
}

std::string ToHex(Color32 color);  // "#RRGGBBAA", always with its alpha
inline std::string ToHex(const Color& color) { return ToHex(ToColor32(color)); }

template <class C>
using Channel = decltype(C::r);
template <class C>
constexpr C SetR(C color, Channel<C> value) {
  color.r = value;
  return color;
}
template <class C>
constexpr C SetG(C color, Channel<C> value) {
  color.g = value;
  return color;
}
template <class C>
constexpr C SetB(C color, Channel<C> value) {
  color.b = value;
  return color;
}
template <class C>
constexpr C SetA(C color, Channel<C> value) {
  color.a = value;
  return color;
}

float GetBrightness(const Color& color);  // half the brightest and the darkest part
float GetHue(const Color& color);         // in degrees: red 0, green 120, blue 240
float GetSaturation(const Color& color);
inline float GetBrightness(Color32 color) { return GetBrightness(ToColor(color)); }
inline float GetHue(Color32 color) { return GetHue(ToColor(color)); }
inline float GetSaturation(Color32 color) { return GetSaturation(ToColor(color)); }

// Brighter or darker, within what a colour can be.
constexpr Color Shift(const Color& c, float shift) {
  const auto shifted = [=](float part) { return Clamp(part + shift, 0.f, 1.f); };
  return {shifted(c.r), shifted(c.g), shifted(c.b), c.a};
}
constexpr Color32 Shift(Color32 c, int shift) {
  const auto shifted = [=](int part) { return static_cast<std::uint8_t>(Clamp(part + shift, 0, 255)); };
  return {shifted(c.r), shifted(c.g), shifted(c.b), c.a};
}

Color RandomColor();  // opaque
Color32 RandomColor32();
