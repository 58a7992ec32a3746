/*
 * Converts colours to bytes and text, draws random ones, and measures brightness, hue and
 * saturation from the brightest and darkest part. Alpha takes no part in the measures.
 */
#include "toolkit/math/colors.h"

#include <fmt/format.h>

#include "engine/math/random.h"

Color32 ToColor32(const Color& color) {
  // Clamping first keeps values outside 0 to 1 from wrapping in the byte; 0.5 gives 127.5 and
  // rounds to 128.
  const auto byte = [](float part) { return static_cast<std::uint8_t>(std::lround(Clamp01(part) * 255)); };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}
std::string ToHex(Color32 color) {
  return fmt::format("#{:02X}{:02X}{:02X}{:02X}", color.r, color.g, color.b, color.a);
}

float GetBrightness(const Color& color) {
  const auto [darkest, brightest] = std::minmax({color.r, color.g, color.b});
  return (brightest + darkest) / 2;
}
float GetHue(const Color& color) {
  const auto [r, g, b, a] = color;
  if (IsNear(r, g) && IsNear(g, b)) return 0;
  const auto [darkest, brightest] = std::minmax({r, g, b});
  const float range = brightest - darkest;
  // The brightest part picks a third of the circle and the other two move the hue within it. For
  // (1, 0, 0.5) this is -0.5, which becomes -30 + 360 = 330.
  const float sixth = IsNear(brightest, r)   ? (g - b) / range
                      : IsNear(brightest, g) ? 2 + (b - r) / range
                                             : 4 + (r - g) / range;
  return sixth < 0 ? sixth * 60 + 360 : sixth * 60;
}
float GetSaturation(const Color& color) {
  const auto [darkest, brightest] = std::minmax({color.r, color.g, color.b});
  if (IsNear(brightest, darkest)) return 0;
  const float sum = brightest + darkest;
  // (1, 0.5, 0.5) gives 0.5 / (2 - 1.5) = 1. Black and white, where the divisor would be 0, have
  // returned above.
  return (brightest - darkest) / (sum <= 1 ? sum : 2 - sum);
}

Color RandomColor() {
  const auto part = [] { return Random::Range(0.f, 1.f); };
  return {part(), part(), part(), 1};  // a braced list is drawn in its order
}
Color32 RandomColor32() {
  const auto part = [] { return static_cast<std::uint8_t>(Random::Range(0, 256)); };
  return {part(), part(), part(), 255};
}
