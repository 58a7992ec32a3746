/*
 * Small text operations that work byte by byte and return a new string. The number readers fall
 * back to the caller's default instead of throwing.
 */
#include "toolkit/util/strings.h"

#include "engine/reflect/type.h"

namespace {
// Cuts and never rounds: "1999" becomes "1.9k". The one decimal is added only for one or two
// leading digits and when it isn't 0, so "123456" becomes "123k" and "1050" becomes "1k".
std::string ShortNumber(std::string_view digits) {
  if (digits.size() < 4) return std::string(digits);
  const bool isThousands = digits.size() < 7;
  const auto whole = digits.size() - (isThousands ? 3 : 6);
  std::string text(digits.substr(0, whole));
  if (whole <= 2 && digits[whole] != '0') text += {'.', digits[whole]};
  return text + (isThousands ? 'k' : 'M');
}
}  // namespace

std::string GetShortNumberForm(std::string_view text) {
  constexpr auto kDigits = "0123456789";
  std::string result;
  // Each round takes the text before a number, then its digits. Either may be empty, but not both,
  // so the loop ends; std::min turns "not found" into the rest of the text.
  while (!text.empty()) {
    const auto number = std::min(text.find_first_of(kDigits), text.size());
    result += text.substr(0, number);
    text.remove_prefix(number);
    const auto end = std::min(text.find_first_not_of(kDigits), text.size());
    result += ShortNumber(text.substr(0, end));
    text.remove_prefix(end);
  }
  return result;
}

std::string PascalToSnakeCase(std::string_view text) {
  std::string result;
  for (const char c : text) {
    const bool isUpper = c >= 'A' && c <= 'Z';
    // Each capital starts a word of its own: "HTTPServer" becomes "h_t_t_p_server".
    if (isUpper && !result.empty()) result += '_';
    result += isUpper ? static_cast<char>(c - 'A' + 'a') : c;
  }
  return result;
}

std::string ReplaceLastOccurrence(std::string source, std::string_view find, std::string_view replace) {
  const auto at = source.rfind(find);
  // rfind finds an empty text at the very end, where the replacement would be appended; the check
  // leaves the source as it is.
  if (!find.empty() && at != source.npos) source.replace(at, find.size(), replace);
  return source;
}

std::string RemoveChars(std::string text, char removeChar) {
  std::erase(text, removeChar);
  return text;
}
std::string RemoveCharsControl(std::string text) {
  // As a signed char, a byte beyond ASCII would be negative and be removed too.
  std::erase_if(text, [](unsigned char c) { return c < ' ' && c != '\n'; });
  return text;
}

float ParseFloat(std::string_view text, float defaultValue) {
  std::string plain(text);
  // Commas go wherever they stand, so "1,2,3" reads as 123.
  std::erase(plain, ',');
  const auto number = WrittenNumber<float>(plain);
  return number && std::isfinite(*number) ? *number : defaultValue;
}
int ParseInt(std::string_view text, int defaultValue) { return WrittenNumber<int>(text).value_or(defaultValue); }
std::uint16_t ParseUShort(std::string_view text, std::uint16_t defaultValue) {
  return WrittenNumber<std::uint16_t>(text).value_or(defaultValue);
}
