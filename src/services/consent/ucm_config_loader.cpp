/*
 * Gets the rules of consent and the player's country from the web, and keeps the last good answer
 * of both in the preferences. Load and RegionCode::Get take the same path: outside debug builds an
 * answer stored today is enough, else the web is asked within a time limit, and only a checked
 * answer replaces the stored one together with its date. A failed request leaves both as they
 * were, so the older answer is returned and the next call asks again. The rules are stored as raw
 * text and pass TryParse at each reading.
 */
#include "services/consent/ucm_config_loader.h"

#include "core/logging/build_info.h"
#include "core/platform/network_reachability_handler.h"
#include "core/util/strings.h"
#include "engine/platform/preferences.h"
#include "engine/platform/web.h"
#include "engine/time/waits.h"
#include "engine/ui/markup.h"
#include "services/consent/consent_log.h"

namespace {
struct GeoIpResponse {
  std::string country_code;
  REFLECT(GeoIpResponse, country_code)
};

// The local date with leading zeros, such as 2031-04-09. It is only compared for equality, so a
// stored answer grows old at local midnight, not after 24 hours.
std::string Today() {
  const std::chrono::year_month_day day{std::chrono::floor<std::chrono::days>(Clock::Main().LocalNow())};
  return fmt::format("{:04}-{:02}-{:02}", static_cast<int>(day.year()), static_cast<unsigned>(day.month()),
                     static_cast<unsigned>(day.day()));
}

// Nothing when no whole answer came in time.
Task<std::optional<WebResponse>> Ask(std::string url, float timeoutSeconds) {
  // Fetch gets whole seconds, rounded up, so that Within sets the real limit: for 2.5 the wait
  // ends after 2.5, while the request's own limit is 3.
  co_return co_await Within(timeoutSeconds, Fetch({.url = url, .timeout = std::ceil(timeoutSeconds)}));
}
}  // namespace

// ---- the rules ----
std::optional<UcmConfig> UcmConfigLoader::LoadCached() {
  auto& preferences = Preferences::Main();
  const std::string text = preferences.GetString(CacheKey);
  if (text.empty()) return std::nullopt;
  auto [config, error] = UcmConfig::TryParse(text);
  if (config) return config;
  ConsentLog::Warning("Cached UCM config is invalid ({}), removing it.", Printable(error));
  preferences.Delete(CacheKey);
  // The date goes too, or WasCachedToday would vouch for a text that is gone.
  preferences.Delete(CacheDateKey);
  return std::nullopt;
}

UcmConfig UcmConfigLoader::CreateDefault() {
  const std::string legacy = Trimmed(Preferences::Main().GetString(LegacyCmpCountriesKey));
  if (legacy.empty()) return UcmConfig::CreateDefault();
  std::vector<std::string> countries;
  // The parts are taken as they are; Validate below trims and lowers them. "AT, be" gives at and
  // be, while "at," leaves an empty last part, which is no code, and the built-in list is used.
  for (const auto part : std::views::split(legacy, ',')) countries.emplace_back(part.begin(), part.end());
  auto config = UcmConfig::CreateDefault(countries);
  const std::string error = config.Validate();
  if (error.empty()) return config;
  ConsentLog::Warning("CMP countries cached by UCM 6.x are invalid ({}), using the built-in list.", Printable(error));
  return UcmConfig::CreateDefault();
}
UcmConfig UcmConfigLoader::LoadCachedOrDefault() {
  auto cached = LoadCached();
  return cached ? *cached : CreateDefault();
}
bool UcmConfigLoader::WasCachedToday() { return Preferences::Main().GetString(CacheDateKey) == Today(); }

Task<UcmConfig> UcmConfigLoader::Load(std::string url) {
  const auto cached = LoadCached();
  if (cached && !BuildInfo::IsDebugBuild && WasCachedToday()) {
    ConsentLog::Info("Using cached UCM config, since it was downloaded today.");
    co_return *cached;
  }
  const UcmConfig fallback = cached ? *cached : CreateDefault();
  const char* fallbackName = cached ? "cached" : "built-in";
  if (!NetworkReachabilityHandler::Instance().isReachable()) {
    ConsentLog::Info("No internet connection, using {} UCM config.", fallbackName);
    co_return fallback;
  }
  // The limit comes from the rules at hand, since those being fetched can't set it yet; the
  // built-in ones give 7 seconds.
  const std::string text = url.empty() ? "" : co_await Download(url, fallback.timeouts.Config());
  if (text.empty()) {
    ConsentLog::Info("Using {} UCM config.", fallbackName);
    co_return fallback;
  }
  auto [config, error] = UcmConfig::TryParse(text);
  if (!config) {
    ConsentLog::Error("Downloaded UCM config is invalid: {}. Using {} one.", Printable(error), fallbackName);
    co_return fallback;
  }
  auto& preferences = Preferences::Main();
  // Reached only by a text that TryParse accepts, so a bad download can't push out good rules or
  // renew the date.
  preferences.SetString(CacheKey, text);
  preferences.SetString(CacheDateKey, Today());
  preferences.Flush();
  ConsentLog::Info("UCM config downloaded and cached: {}", Printable(text));
  co_return *config;
}

Task<std::string> UcmConfigLoader::Download(std::string url, float timeoutSeconds) {
  const auto response = co_await Ask(url, timeoutSeconds);
  if (!response) {
    ConsentLog::Info("UCM config download timed out.");
    co_return "";
  }
  // Trimmed, so a body of mere blanks becomes "" and counts as no answer in Load.
  if (response->IsOk()) co_return Trimmed(response->body);
  ConsentLog::Info("Failed to download UCM config: {}",
                   response->error.empty() ? fmt::format("HTTP {}", response->status) : response->error);
  co_return "";
}

// ---- the country ----
namespace {
// Another form, such as "US" in capitals, counts as nothing stored, so Get doesn't stop at the
// date.
std::string StoredCountry() {
  const std::string stored = Preferences::Main().GetString(RegionCode::PrefKey);
  return CountryRule::IsCountryCode(stored) ? stored : "";
}

void LogGeoIpFailure(const char* reason, const std::string& url, const WebResponse& response) {
  ConsentLog::Info("GeoIP failure. reason={} url={} http={} error={} bodyPreview={}", reason, url, response.status,
                   response.error.empty() ? "unknown" : response.error, RegionCode::Preview(response.body));
}

// "" when the answer names no country.
std::string CountryIn(const WebResponse& response, const std::string& url) {
  if (!response.IsOk()) {
    LogGeoIpFailure("request_failed", url, response);
    return "";
  }
  if (Trimmed(response.body).empty()) {
    LogGeoIpFailure("empty_body", url, response);
    return "";
  }
  const std::string preview = RegionCode::Preview(response.body);
  try {
    const std::string code = Lowered(Trimmed(ReadDocument<GeoIpResponse>(response.body).country_code));
    if (code.empty())
      ConsentLog::Error("GeoIP missing country_code. url={} http={} bodyPreview={}", url, response.status, preview);
    else if (!CountryRule::IsCountryCode(code))  // no rule would know it, and the player would not be asked
      LogGeoIpFailure("invalid_country_code", url, response);
    else
      return code;
  } catch (const std::exception& e) {
    ConsentLog::Error("GeoIP parse error. url={} msg={} bodyPreview={}", url, Printable(e.what()), preview);
  }
  return "";
}
}  // namespace

Task<std::string> RegionCode::Get(std::string url, float timeoutSeconds) {
  auto& preferences = Preferences::Main();
  // The date counts only beside a usable country, which is why ClearCache can leave it in place.
  if (!StoredCountry().empty() && !BuildInfo::IsDebugBuild) {
    if (preferences.GetString(PrefsKeyDate) == Today()) {
      ConsentLog::Info("Not fetching geoip, since last successful fetch was less than 1 day ago.");
      co_return StoredCountry();
    }
    if (!preferences.Has(PrefsKeyDate)) ConsentLog::Info("No date saved for last successful geoip fetch.");
  }
  if (url.empty()) co_return StoredCountry();
  const auto response = co_await Ask(url, timeoutSeconds);
  if (!response) LogGeoIpFailure("timeout", url, {});
  const std::string code = response ? CountryIn(*response, url) : "";
  // Without a new code neither key is touched: the earlier country is returned, and its old date
  // lets the next call ask again.
  if (code.empty()) co_return StoredCountry();
  preferences.SetString(PrefKey, code);
  preferences.SetString(PrefsKeyDate, Today());
  preferences.Flush();
  co_return code;
}
void RegionCode::ClearCache() { Preferences::Main().Delete(PrefKey); }

std::string RegionCode::Preview(const std::string& text) {
  if (text.empty()) return "<empty>";
  // Cut by letters instead of bytes, so no character is split. Control characters become blanks,
  // which keeps the preview on one line; 301 letters give 300 and three dots, 300 stay whole.
  std::u32string letters = LettersOf(text);
  std::ranges::replace_if(
      letters, [](char32_t c) { return c < U' ' || (c >= 0x7F && c < 0xA0); }, U' ');
  const bool isLong = letters.size() > LogBodyPreviewChars;
  if (isLong) letters.resize(LogBodyPreviewChars);
  return Utf8(letters) + (isLong ? "..." : "");
}
