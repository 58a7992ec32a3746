#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

// More small operations on texts. Letters beyond ASCII pass through unchanged.

std::string GetShortNumberForm(std::string_view text);  // every number in it: "x 5000" → "x 5k", "1234567" → "1.2M"
std::string PascalToSnakeCase(std::string_view text);   // "MenuScreen" → "menu_screen"
std::string ReplaceLastOccurrence(std::string source, std::string_view find, std::string_view replace);

std::string RemoveChars(std::string text, char removeChar);
inline std::string RemoveCharsNewline(std::string text) { return RemoveChars(std::move(text), '\n'); }
inline std::string RemoveCharsWhiteSpace(std::string text) { return RemoveChars(std::move(text), ' '); }
std::string RemoveCharsControl(std::string text);  // all but line feeds

// Numbers as people write them: blanks around, a sign, and for a float also groups: " +1,234.5 ".
float ParseFloat(std::string_view text, float defaultValue);
int ParseInt(std::string_view text, int defaultValue);
std::uint16_t ParseUShort(std::string_view text, std::uint16_t defaultValue);

// Of the first and the last letter for which the question is answered with yes; -1 when there is none.
template <class Question>
int IndexOf(std::string_view text, Question question) {
  const auto found = std::ranges::find_if(text, question);
  return found == text.end() ? -1 : static_cast<int>(found - text.begin());
}
template <class Question>
int LastIndexOf(std::string_view text, Question question) {
  return static_cast<int>(text.rend() - std::find_if(text.rbegin(), text.rend(), question)) - 1;
}
