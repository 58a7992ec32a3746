/*
 * Turns a text from outside into checked rules of consent, and answers whether a rule holds for a
 * country. TryParse has ReadDocument parse the text, drop nulls and fill the fields by reflection;
 * then Validate checks the values and brings modes and codes into lower case without blanks.
 * Matches compares with exactly that form, so a config from outside has to pass Validate before it
 * is used. What goes wrong travels as an exception inside ReadDocument and as a plain text from
 * TryParse on.
 */
#include "services/consent/ucm_config.h"

#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "core/util/strings.h"
#include "engine/reflect/json.h"

namespace {
// Members of objects go, while a null inside a list stays and is left to ReadJson.
void DropNulls(nlohmann::json& json) {
  if (json.is_object())
    for (auto it = json.begin(); it != json.end();) it = it->is_null() ? json.erase(it) : std::next(it);
  if (json.is_structured())
    for (auto& child : json) DropNulls(child);
}
}  // namespace

void ReadDocument(const std::string& json, void* value, const Type& type) {
  JsonSource source{.file = type.name, .strict = false};
  auto document = ParseJson(json, source);
  source.ThrowProblems();
  if (document.is_null()) throw std::runtime_error("it is empty");
  if (!document.is_object()) throw std::runtime_error("it is no object");
  DropNulls(document);
  ReadJson(document, value, type, source);
  // Problems found while reading are gathered in source, so without this second call a half-filled
  // value would pass as a whole one.
  source.ThrowProblems();
}

// ---- the rule of one matter ----
bool CountryRule::IsCountryCode(const std::string& code) {
  return code.size() == 2 && std::ranges::all_of(code, [](char c) { return c >= 'a' && c <= 'z'; });
}
bool CountryRule::Contains(const std::string& country) const {
  return std::ranges::find(countries, country) != countries.end();
}
bool CountryRule::Matches(const std::string& country, bool unknownMatches) const {
  if (IsAll()) return true;
  if (IsNone()) return false;
  const std::string code = Lowered(Trimmed(country));
  if (code.empty()) return unknownMatches;
  // Include wants the code in the list, exclude wants it absent: for exclude [us], " US" becomes
  // "us", Contains gives true, the mode isn't include, and the answer is false.
  return Contains(code) == (mode == ModeInclude);
}
std::string CountryRule::ToString() const {
  return countries.empty() ? mode : fmt::format("{} [{}]", mode, fmt::join(countries, ","));
}

std::string CountryRule::Validate(const std::string& name) {
  mode = Lowered(Trimmed(mode));
  if (mode.empty()) return name + ".mode is missing";
  if (mode != ModeAll && mode != ModeNone && mode != ModeInclude && mode != ModeExclude)
    return name + ".mode '" + mode + "' is unknown, expected all, none, include or exclude";
  for (auto& country : countries) {
    const std::string code = Lowered(Trimmed(country));
    if (!IsCountryCode(code))
      return name + ".countries has an invalid code '" + country + "', expected two latin letters";
    // Stored back in place: " DE" becomes "de", the form Contains looks for.
    country = code;
  }
  return "";
}

// ---- all of them ----
const std::vector<std::string> UcmConfig::DefaultCmpCountries = {
    "at", "be", "bg", "hr", "cy", "cz", "dk", "ee", "fi", "fr", "de", "gr", "hu", "ie", "it", "lv", "lt",
    "lu", "mt", "nl", "pl", "pt", "ro", "sk", "si", "es", "se", "uk", "gb", "no", "li", "is", "br", "ch"};

UcmConfig UcmConfig::CreateDefault(const std::vector<std::string>& cmpCountries) {
  // The timeouts stay 0, which Pick turns into 7, 7, 15 and 20 seconds.
  return {.schemaVersion = SupportedSchemaVersion,
          .termsPrivacyVersion = 1,
          .gdpr = CountryRule::None(),
          .gdprNoWindowAfterRevoke = CountryRule::All(),
          .gdprRevoke = CountryRule::Include(cmpCountries),
          .cmp = CountryRule::Include(cmpCountries),
          .att = CountryRule::All(),
          .timeouts = {}};
}

std::string UcmConfig::Validate() {
  // A document without this number leaves it at 0 and fails here.
  if (schemaVersion != SupportedSchemaVersion)
    return fmt::format("schemaVersion {} is not supported, expected {}", schemaVersion, SupportedSchemaVersion);
  if (termsPrivacyVersion < 1) return "termsPrivacyVersion must be 1 or greater";
  // Has to come before the loop, where a missing mode is an error; this rule alone may be left out
  // and then means everywhere.
  if (Trimmed(gdprRevoke.mode).empty()) gdprRevoke = CountryRule::All();
  const std::pair<CountryRule&, const char*> rules[] = {{gdpr, "gdpr"},
                                                        {gdprNoWindowAfterRevoke, "gdprNoWindowAfterRevoke"},
                                                        {gdprRevoke, "gdprRevoke"},
                                                        {cmp, "cmp"},
                                                        {att, "att"}};
  for (const auto& [rule, name] : rules)
    if (auto error = rule.Validate(name); !error.empty()) return error;
  return "";
}

ParsedUcmConfig UcmConfig::TryParse(const std::string& json) {
  if (Trimmed(json).empty()) return {.config = {}, .error = "empty"};
  if (Trimmed(json) == "null") return {.config = {}, .error = "parse error"};
  try {
    auto config = ReadDocument<UcmConfig>(json);
    if (auto error = config.Validate(); !error.empty()) return {.config = {}, .error = error};
    return {.config = std::move(config), .error = ""};
  } catch (const std::exception& e) {
    return {.config = {}, .error = std::string("parse error: ") + e.what()};
  }
}
