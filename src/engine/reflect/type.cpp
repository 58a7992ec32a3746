/*
 * Writes a float as its shortest text and reads that back as a double; infinities and NaN pass
 * unchanged.
 */
#include "engine/reflect/type.h"

double ShortestDouble(float value) {
  if (!std::isfinite(value)) return value;
  std::array<char, 32> text{};
  const auto end = std::to_chars(text.data(), text.data() + text.size(), value).ptr;
  double shortest = 0;
  std::from_chars(text.data(), end, shortest);
  return shortest;
}
