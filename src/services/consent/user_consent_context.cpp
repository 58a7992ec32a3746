/*
 * Keeps the player's answers in the preferences and raises an event when consent to the collection
 * of data begins or ends. Answers are read from the stored records each time, so no copy in memory
 * can fall behind; only the config is held, loaded at first need if SetConfig didn't come before.
 * The GDPR setters all end in WriteGdprState, which stores the answer, flushes and then tells the
 * subscribers.
 */
#include "services/consent/user_consent_context.h"

#include <ctime>

#include "engine/platform/preferences.h"
#include "engine/time/clock.h"
#include "services/consent/consent_log.h"
#include "services/consent/ucm_config_loader.h"

namespace {
constexpr auto kTimeFormat = "%m/%d/%Y %H:%M:%S";

Preferences& Records() { return Preferences::Main(); }
void Store(const std::string& key, auto value) {
  if constexpr (std::is_same_v<decltype(value), int>)
    Records().SetInt(key, value);
  else
    Records().SetString(key, value);
  Records().Flush();
}
}  // namespace

const UcmConfig& UserConsentContext::Config() {
  if (!config_) config_ = UcmConfigLoader::LoadCachedOrDefault();
  return *config_;
}

// ---- the answer on the collection of data ----
GdprConsentState UserConsentContext::LoadGdprState() {
  const int stored = Records().GetInt(PrefsGdprStateKey, -1);
  // A missing key gives -1, which has no name, and like any unnamed number it leads on to the
  // older keys: "cons" of 1 means granted, a terms version without it means revoked. With neither
  // the state is None, which isn't stored.
  if (const auto state = static_cast<GdprConsentState>(stored); !NameOf(state).empty()) return state;
  const auto state = Records().GetInt(PrefsConsentKey) >= 1    ? GdprConsentState::Granted
                     : Records().Has(PrefsTermsPrivacyVersion) ? GdprConsentState::Revoked
                                                               : GdprConsentState::None;
  if (state == GdprConsentState::None) return state;
  Store(PrefsGdprStateKey, static_cast<int>(state));
  ConsentLog::Info("GDPR consent state migrated from UCM 6.x: {}.", NameOf(state));
  return state;
}

void UserConsentContext::SetGdprConsent(bool hasConsent) {
  if (!hasConsent) return SetGdprRevoked();
  // The version doesn't go down here: with 3 accepted and 2 in the config, 3 is written.
  SetGdprGranted(std::max(GdprAcceptedVersion(), Config().termsPrivacyVersion));
}

int UserConsentContext::GdprAcceptedVersion() const {
  const std::string text = Records().GetString(PrefsTermsPrivacyVersion);
  int major = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), major);
  const std::string_view rest(end, text.data() + text.size());
  // "2.0" gives 2 and leaves ".0", which passes; "2.0b" fails, and so does an empty text. Then a
  // consent counts as version 1 and no consent as 0.
  if (error == std::errc() && rest.find_first_not_of(".0123456789") == rest.npos) return major;
  return GdprConsent() ? 1 : 0;
}

void UserConsentContext::WriteGdprState(GdprConsentState state, int termsPrivacyVersion) {
  const auto before = LoadGdprState();
  Records().SetInt(PrefsGdprStateKey, static_cast<int>(state));
  if (IsConsent(state))
    Records().SetInt(PrefsConsentKey, 1);
  else
    Records().Delete(PrefsConsentKey);
  // A revoke passes 0, so the version accepted earlier stays on record.
  if (termsPrivacyVersion > 0) Records().SetString(PrefsTermsPrivacyVersion, fmt::format("{}.0", termsPrivacyVersion));
  Records().Flush();
  ConsentLog::Info("GDPR consent state: {}, Terms & Privacy version: {}.", NameOf(state), GdprAcceptedVersion());
  // From Granted to AutoGranted, or from None to Revoked, nothing changes for listeners, so no
  // event is raised.
  if (IsConsent(before) == IsConsent(state)) return;
  GdprStateBeforeChange = before;
  GdprConsentChanged.Raise(IsConsent(state));
}

// ---- the other answers ----
bool UserConsentContext::CmpEverShown() const {
  const std::string text = Records().GetString(PrefsCmpKey);
  if (text.empty()) return false;
  std::tm time{};
  const char* end = strptime(text.c_str(), kTimeFormat, &time);
  if (!end || *end) {
    Records().Delete(PrefsCmpKey);
    return false;
  }
  // timegm reads the fields as UTC, as gmtime_r in SetCmpAnswered wrote them; local time would
  // shift the 30 days.
  const auto answered = std::chrono::system_clock::from_time_t(timegm(&time));
  return Clock::Main().UtcNow() - answered < std::chrono::days(30);
}
void UserConsentContext::SetCmpAnswered() {
  const std::time_t now = std::chrono::system_clock::to_time_t(Clock::Main().UtcNow());
  std::tm time{};
  gmtime_r(&now, &time);
  std::array<char, 32> text{};
  std::strftime(text.data(), text.size(), kTimeFormat, &time);
  Store(PrefsCmpKey, std::string(text.data()));
}
void UserConsentContext::ResetCmpAnswered() {
  Records().Delete(PrefsCmpKey);
  Records().Flush();
}
bool UserConsentContext::AttEverAnswered() const { return Records().Has(PrefsAttKey); }
void UserConsentContext::SetAttAnswered() { Store(PrefsAttKey, 1); }
void UserConsentContext::SaveVersionOfUcmAsCurrent() {
  Store(PrefsUcmVersion, version_);
  ConsentLog::Info("Save current version of UCM: {}!", version_);
}
