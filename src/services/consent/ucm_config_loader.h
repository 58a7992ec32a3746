#pragma once
#include "engine/time/task.h"
#include "services/consent/ucm_config.h"

// Fetches the rules of consent, at most once a day; a debug build at every start. Never fails: the last valid rules
// stand in, or the built-in ones.
struct UcmConfigLoader {
  static constexpr auto CacheKey = "ucm_config", CacheDateKey = "ucm_config_date";
  static constexpr auto LegacyCmpCountriesKey = "CMP_CountryCodes";  // left by earlier versions, "at,be"

  static Task<UcmConfig> Load(std::string url);  // "": there is nobody to ask
  static std::optional<UcmConfig> LoadCached();
  static UcmConfig CreateDefault();
  static UcmConfig LoadCachedOrDefault();
  static bool WasCachedToday();
  static Task<std::string> Download(std::string url, float timeoutSeconds);  // "" when nothing came
};

// The player's country by his address: two lower-case letters, or "" when it isn't known. Never fails.
struct RegionCode {
  static constexpr auto PrefKey = "CMP_region_code", PrefsKeyDate = "CMP_date_country_fetched";
  static constexpr std::size_t LogBodyPreviewChars = 300;

  static Task<std::string> Get(std::string url, float timeoutSeconds);
  static void ClearCache();
  static std::string Preview(const std::string& text);
};
