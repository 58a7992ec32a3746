/*
 * Converts between colour text and floats, one byte per component, so Hex rounds what FromText
 * would not have produced.
 */
#include "engine/math/color.h"

Color Color::FromText(std::string_view text) {
  std::uint32_t value = 0;
  const auto digits = text.substr(text.starts_with('#') ? 1 : 0);
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  if (error != std::errc{} || end != digits.data() + digits.size() || (digits.size() != 6 && digits.size() != 8))
    throw std::invalid_argument("not a colour: \"" + std::string(text) + "\"");
  // Six digits carry no alpha, so an opaque one is appended: FF8000 becomes FF8000FF, and the
  // shifts below then fit both lengths.
  if (digits.size() == 6) value = value << 8 | 0xFF;
  const auto part = [&](int shift) { return static_cast<float>(value >> shift & 0xFF) / 255; };
  return {part(24), part(16), part(8), part(0)};
}

std::string Color::Hex() const {
  const auto byte = [](float f) { return static_cast<int>(std::lround(std::clamp(f, 0.f, 1.f) * 255)); };
  auto text = fmt::format("#{:02X}{:02X}{:02X}", byte(r), byte(g), byte(b));
  return byte(a) == 255 ? text : text + fmt::format("{:02X}", byte(a));
}
