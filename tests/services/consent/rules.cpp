/*
 * Tests the path from the JSON text of the rules to a decision. UcmConfig::TryParse gives either a
 * full config or an error text, ConsentDecision combines the config with the country, the earlier
 * answer and the accepted version, and UcmConfigLoader falls back from the cached rules to an
 * older version's list and then to defaults. The valid text from Rules is the common base.
 */
#include "engine/platform/preferences.h"
#include "services/consent/consent_decision.h"
#include "services/consent/ucm_config_loader.h"

namespace {
// Valid rules, with one line replaced by another.
std::string Rules(const std::string& line = "", const std::string& by = "") {
  std::string rules = R"({
    "schemaVersion": 1,
    "termsPrivacyVersion": 2,
    "gdpr": {"mode": " Include ", "countries": [" DE "]},
    "gdprNoWindowAfterRevoke": {"mode": "none"},
    "gdprRevoke": null,
    "cmp": {"mode": "exclude", "countries": ["us"]},
    "timeouts": {"umpInitSeconds": 61, "cmpFormSeconds": 60},
    "att": {"mode": "all", "note": 5}})";
  // The line must occur in the text, else find returns npos and replace throws. The first match is
  // replaced.
  if (!line.empty()) rules.replace(rules.find(line), line.size(), by);
  return rules;
}

TEST(ConsentRules, AreBroughtIntoTheirUsualForm) {
  const auto [config, error] = UcmConfig::TryParse(Rules());
  ASSERT_TRUE(config) << error;
  EXPECT_EQ(config->gdpr.ToString(), "include [de]");
  EXPECT_EQ(config->gdprRevoke.ToString(), "all");
  // 61 is out of range and falls back to 15 rather than being cut to 60, which is still allowed.
  // The GeoIp timeout isn't in the text and gets 7.
  EXPECT_EQ(std::tuple(config->timeouts.UmpInit(), config->timeouts.CmpForm(), config->timeouts.GeoIp()),
            std::tuple(15, 60, 7));
}

TEST(ConsentRules, OneFaultSpoilsThemAll) {
  const std::tuple<const char*, const char*, const char*> faults[] = {
      {R"("schemaVersion": 1)", R"("schemaVersion": 2)", "schemaVersion 2 is not supported, expected 1"},
      {R"("termsPrivacyVersion": 2)", R"("termsPrivacyVersion": 0)", "termsPrivacyVersion must be 1 or greater"},
      {R"("gdpr")", R"("other")", "gdpr.mode is missing"},
      {R"( Include )", "some", "gdpr.mode 'some' is unknown, expected all, none, include or exclude"},
      {R"( DE )", "deu", "gdpr.countries has an invalid code 'deu', expected two latin letters"},
      {R"([" DE "])", R"("de")", "parse error: "},
      {R"([" DE "])", R"(["de", null])", "parse error: "},
      {R"("att": {)", R"("att": )", "parse error: "}};
  for (const auto& [line, by, expected] : faults) {
    const auto [config, error] = UcmConfig::TryParse(Rules(line, by));
    EXPECT_FALSE(config);
    EXPECT_TRUE(error.starts_with(expected)) << error;
  }
  EXPECT_EQ(UcmConfig::TryParse(" ").error, "empty");
  // null is valid JSON but holds no rules, so no parser details follow the message.
  EXPECT_EQ(UcmConfig::TryParse("null").error, "parse error");
}

TEST(ConsentRules, AnUnknownCountryIsAskedButGetsNoFormOnAds) {
  const auto config = *UcmConfig::TryParse(Rules()).config;
  EXPECT_EQ(ConsentDecision::Gdpr(config, "", GdprConsentState::None, 0), GdprAction::ShowWindow);
  EXPECT_TRUE(ConsentDecision::CanRevokeGdpr(config, ""));
  // The rule excludes just us and would let an empty country pass, yet an unknown one gets no
  // form. With the window it is the other way round: it is shown although the list names only de.
  EXPECT_FALSE(ConsentDecision::Cmp(config, ""));
  EXPECT_TRUE(ConsentDecision::Cmp(config, "AT"));
  EXPECT_FALSE(ConsentDecision::Cmp(config, "us"));
}

TEST(ConsentRules, DecideByTheEarlierAnswer) {
  using enum GdprConsentState;
  using enum GdprAction;
  const auto config = *UcmConfig::TryParse(Rules()).config;
  // The rules ask for version 2 and for a window in de. So a Granted of version 1 is asked again
  // in de and granted anew in at. AutoGranted doesn't count as an answer where a window is due,
  // and a revocation brings the window even in at.
  const std::tuple<const char*, GdprConsentState, int, GdprAction> cases[] = {
      {"de", None, 0, ShowWindow},       {"at", None, 0, AutoGrant},    {"de", Granted, 2, Skip},
      {"de", Granted, 1, ShowWindow},    {"at", Granted, 1, AutoGrant}, {"de", AutoGranted, 2, ShowWindow},
      {"at", AutoGranted, 1, AutoGrant}, {"at", AutoGranted, 2, Skip},  {"at", Revoked, 2, ShowWindow}};
  for (const auto& [country, state, accepted, expected] : cases)
    EXPECT_EQ(ConsentDecision::Gdpr(config, country, state, accepted), expected)
        << country << NameOf(state) << accepted;

  auto lenient = config;
  lenient.gdprNoWindowAfterRevoke = CountryRule::Include({"at"});
  EXPECT_EQ(ConsentDecision::Gdpr(lenient, "at", Revoked, 2), Skip);
  // An unknown country doesn't profit from the exception for at. Once no country needs a window, a
  // revocation leads to none either.
  EXPECT_EQ(ConsentDecision::Gdpr(lenient, "", Revoked, 2), ShowWindow);
  lenient.gdpr = CountryRule::None();
  EXPECT_EQ(ConsentDecision::Gdpr(lenient, "de", Revoked, 2), Skip);
}

TEST(ConsentRules, WhatAnEarlierVersionKnewStandsInOnlyWhole) {
  auto& records = Preferences::Main();
  // An empty object lacks required fields, so the cached entry is removed and the old list stands
  // in for both cmp and gdprRevoke.
  records.SetString(UcmConfigLoader::CacheKey, "{}");
  records.SetString(UcmConfigLoader::LegacyCmpCountriesKey, "at,de");
  auto config = UcmConfigLoader::LoadCachedOrDefault();
  EXPECT_FALSE(records.Has(UcmConfigLoader::CacheKey));
  EXPECT_EQ(config.cmp.ToString(), "include [at,de]");
  EXPECT_EQ(config.gdprRevoke.ToString(), "include [at,de]");
  EXPECT_TRUE(config.gdpr.IsNone());
  // One bad code discards the whole list; at isn't kept.
  records.SetString(UcmConfigLoader::LegacyCmpCountriesKey, "at,deu");
  EXPECT_EQ(UcmConfigLoader::LoadCachedOrDefault().cmp.countries, UcmConfig::DefaultCmpCountries);
}

TEST(ConsentRules, LogsShowTheStartOfAnAnswerByLetters) {
  EXPECT_EQ(RegionCode::Preview(""), "<empty>");
  EXPECT_EQ(RegionCode::Preview("a\r\nb"), "a  b");
  std::string umlauts;
  // The letter takes two bytes, so the cut after 300 letters lies at byte 600 and splits none.
  for (int i = 0; i < 301; ++i) umlauts += "ü";
  EXPECT_EQ(RegionCode::Preview(umlauts), umlauts.substr(0, 600) + "...");
}
}  // namespace
