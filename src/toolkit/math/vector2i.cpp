/*
 * Writes a grid place as text and reads it back; FromString skips the empty parts between repeated
 * blanks, so the two blanks from ToString count as one gap.
 */
#include "toolkit/math/vector2i.h"

#include "toolkit/util/strings.h"

std::string Vector2i::ToString() const { return fmt::format("{}  {}", x, y); }

Vector2i Vector2i::FromString(std::string_view text) {
  std::vector<int> numbers;
  for (const auto part : std::views::split(text, ' '))
    if (!part.empty()) numbers.push_back(ParseInt(std::string_view(part.begin(), part.end()), 0));
  return numbers.size() == 2 ? Vector2i{numbers[0], numbers[1]} : zero;
}
