#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/reflect/type.h"

// Where something applies. Countries are two lower-case letters.
struct CountryRule {
  static constexpr auto ModeAll = "all", ModeNone = "none", ModeInclude = "include", ModeExclude = "exclude";
  std::string mode;
  std::vector<std::string> countries;
  REFLECT(CountryRule, mode, countries)

  static CountryRule All() { return {.mode = ModeAll}; }
  static CountryRule None() { return {.mode = ModeNone}; }
  static CountryRule Include(std::vector<std::string> list) { return {ModeInclude, std::move(list)}; }
  static CountryRule Exclude(std::vector<std::string> list) { return {ModeExclude, std::move(list)}; }
  static bool IsCountryCode(const std::string& code);

  bool IsAll() const { return mode == ModeAll; }
  bool IsNone() const { return mode == ModeNone; }
  bool Matches(const std::string& country, bool unknownMatches) const;  // "": the country isn't known
  bool Contains(const std::string& country) const;
  std::string ToString() const;
  std::string Validate(const std::string& name);  // what is wrong, or ""; brings the rest into its usual form
};

struct ParsedUcmConfig;

// The rules of consent: who is asked, who may say no later, and how long to wait for answers.
struct UcmConfig {
  static constexpr int SupportedSchemaVersion = 1;

  // In seconds. What lies outside 1 to 60 means the default.
  struct Timeouts {
    float configSeconds = 0, geoIpSeconds = 0, umpInitSeconds = 0, cmpFormSeconds = 0;
    REFLECT(Timeouts, configSeconds, geoIpSeconds, umpInitSeconds, cmpFormSeconds)
    static float Pick(float value, float fallback) { return value >= 1 && value <= 60 ? value : fallback; }
    float Config() const { return Pick(configSeconds, 7); }
    float GeoIp() const { return Pick(geoIpSeconds, 7); }
    float UmpInit() const { return Pick(umpInitSeconds, 15); }
    float CmpForm() const { return Pick(cmpFormSeconds, 20); }
  };

  int schemaVersion = 0;
  int termsPrivacyVersion = 0;          // the one in force
  CountryRule gdpr;                     // where the window of the start asks
  CountryRule gdprNoWindowAfterRevoke;  // where it doesn't ask again after a no
  CountryRule gdprRevoke;               // where the player may say no
  CountryRule cmp;                      // where the form on ads applies
  CountryRule att;
  Timeouts timeouts;
  REFLECT(UcmConfig, schemaVersion, termsPrivacyVersion, gdpr, gdprNoWindowAfterRevoke, gdprRevoke, cmp, att, timeouts)

  static const std::vector<std::string> DefaultCmpCountries;
  static UcmConfig CreateDefault(const std::vector<std::string>& cmpCountries = DefaultCmpCountries);
  std::string Validate();  // what is wrong, or ""

  static ParsedUcmConfig TryParse(const std::string& json);
};
struct ParsedUcmConfig {
  std::optional<UcmConfig> config;
  std::string error;  // why there is none
};

// Reads a document from outside. One wrong value spoils it all: half a list of countries would let through whom it
// doesn't name. Unknown fields are skipped, null stands for a missing one. Throws with what is wrong.
template <class T>
T ReadDocument(const std::string& json) {
  T value;
  ReadDocument(json, &value, TypeOf<T>());
  return value;
}
void ReadDocument(const std::string& json, void* value, const Type& type);
