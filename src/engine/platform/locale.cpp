/*
 * Reads country and language from the locale variables of the environment, anew on each call. Both
 * functions cut up the same name and answer with an empty string when their part doesn't look like
 * a code.
 */
#include "engine/platform/locale.h"

#include <cstdlib>

namespace {
// "de_AT.UTF-8@euro"
std::string Name() {
  // The first variable that isn't empty decides, even if its value then yields no code.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (!value || !*value) continue;
    const std::string name(value);
    return name.substr(0, name.find_first_of(".@"));
  }
  return {};
}
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
}  // namespace

std::string Locale::Country() {
  const std::string name = Name();
  const auto line = name.find('_');
  // Exactly two letters must follow the line: in "de_AT" it is at 2 and the length is 5.
  if (line == name.npos || name.size() != line + 3 || !std::all_of(name.begin() + line + 1, name.end(), IsLetter))
    return {};
  std::string country = name.substr(line + 1);
  // Clearing this bit makes an ASCII letter a capital.
  std::ranges::transform(country, country.begin(), [](char c) { return static_cast<char>(c & ~0x20); });
  return country;
}
std::string Locale::Language() {
  const std::string name = Name(), language = name.substr(0, name.find('_'));
  // The length rules out "C" and "POSIX", which name no language.
  const bool isCode = (language.size() == 2 || language.size() == 3) && std::ranges::all_of(language, IsLetter);
  return isCode ? language : "";
}
