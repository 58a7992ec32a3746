/*
 * Trims ASCII white space, lowers and replaces within copies, leaving the caller's text as it was.
 */
#include "core/util/strings.h"

#include <algorithm>

std::string Trimmed(std::string_view text) {
  constexpr auto kWhiteSpace = " \t\n\v\f\r";
  const auto first = text.find_first_not_of(kWhiteSpace);
  return first == text.npos ? "" : std::string(text.substr(first, text.find_last_not_of(kWhiteSpace) - first + 1));
}

std::string Lowered(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
  return text;
}

std::string Replaced(std::string text, std::string_view what, std::string_view by) {
  // Going on after the inserted text lets it contain what was sought: "a" to "aa" turns "aba" into
  // "aabaa".
  for (auto at = text.find(what); at != text.npos; at = text.find(what, at + by.size()))
    text.replace(at, what.size(), by);
  return text;
}
