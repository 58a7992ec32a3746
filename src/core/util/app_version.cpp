/*
 * Turns dotted text into version numbers and back, refusing negative parts and parts that KeyFrom
 * can't read as int.
 */
#include "core/util/app_version.h"

#include <fmt/ranges.h>

#include "engine/reflect/type.h"

std::optional<AppVersion> AppVersion::FromText(std::string_view text) {
  AppVersion version;
  for (const auto part : std::views::split(text, '.')) {
    const auto number = KeyFrom<int>(std::string_view(part.begin(), part.end()));
    if (!number || *number < 0) return std::nullopt;
    version.numbers_.push_back(*number);
  }
  // "7" and "1.2.3.4.5" are refused here, while "1.2.3" is kept.
  if (version.numbers_.size() < 2 || version.numbers_.size() > 4) return std::nullopt;
  return version;
}
std::string AppVersion::Text() const { return fmt::format("{}", fmt::join(numbers_, ".")); }
