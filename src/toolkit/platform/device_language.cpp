/*
 * Translates between languages and their short codes. Both directions try the table first and then
 * the language's own name, so a language without a table entry still survives the way there and
 * back.
 */
#include "toolkit/platform/device_language.h"

#include "core/util/strings.h"

namespace {
using enum DeviceLanguage;
// Keep both columns free of duplicates, since each lookup takes the first match.
constexpr std::pair<DeviceLanguage, std::string_view> kCodes[] = {
    {English, "EN"},       {French, "FR"},    {German, "DE"},        {Italian, "IT"},
    {Japanese, "JA"},      {Korean, "KO"},    {Portuguese, "PT-EU"}, {Russian, "RU"},
    {Spanish, "ES-EU"},    {Thai, "TH"},      {Turkish, "TR"},       {ChineseSimplified, "ZN"},
    {Catalan, "ES-LATAM"}, {Unknown, "PT-BR"}};
}  // namespace

std::string ToSmall(DeviceLanguage language) {
  const auto* found = std::ranges::find(kCodes, language, &std::pair<DeviceLanguage, std::string_view>::first);
  return found == std::end(kCodes) ? Lowered(NameOf(language)) : std::string(found->second);
}
DeviceLanguage ToLanguage(std::string_view code) {
  // Codes must match in case, names need not: "DE" and "german" both give German, but "de" gives
  // Unknown.
  for (const auto& [language, known] : kCodes)
    if (known == code) return language;
  for (const DeviceLanguage language : ValuesOf<DeviceLanguage>())
    if (Lowered(NameOf(language)) == Lowered(std::string(code))) return language;
  return Unknown;
}
