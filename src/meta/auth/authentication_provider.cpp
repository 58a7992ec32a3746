/*
 * Signs the player in, and reports and remembers how it went. Login asks the player and reports a
 * popup before and after; LoginInternal goes to the platform silently and reports no popup. Both
 * judge success by IsAuthenticated, not by a returned status, and then go through SignedIn, which
 * sends the login event and sets the keys that are looked up later.
 */
#include "meta/auth/authentication_provider.h"

#include "core/keys/localization_keys.h"
#include "core/logging/custom_debug.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/localization_manager.h"
#include "engine/busy.h"
#include "services/analytics/analytics_sender_service.h"

namespace {
constexpr auto kNoFirstPlayKey = "analytic_no_first_play";

// These keys count by being there, not by their value: the false under kNoFirstPlayKey still means
// that a sign-in has happened.
void SetOnce(const std::string& key, bool value) {
  if (!CustomPrefs::HasKey(key)) CustomPrefs::SetBool(key, value);
}
}  // namespace

Task<> PlatformAuthenticationProvider::Login(LoginResult result, std::string reason, std::string source) {
  const auto tell = [&] {
    if (result) result(IsAuthenticated());
  };
  // A second asker isn't queued: he is told at once how things stand, which is false as long as
  // the platform hasn't signed the player in.
  if (IsAuthenticated() || isProcess_) {
    if (isProcess_) CustomDebug::Log("[AuthenticationService]: Login {} already in process", NameOf(Type()));
    tell();
    co_return;
  }
  const Busy busy(isProcess_);  // over also when the platform fails or the asker leaves
  ReportPopup(reason, "show", source);
  // A throw from the platform is only logged, so the asker is still told and the popup's end still
  // reported.
  try {
    const SignInStatus status = co_await Ask();
    CustomDebug::Log("[AuthenticationService]: Login {} with result: {}", NameOf(Type()), NameOf(status));
  } catch (const std::exception& e) {
    LogWarning("[AuthenticationService]: Login {} failed: {}", NameOf(Type()), e.what());
  }
  tell();
  ReportPopup(reason, IsAuthenticated() ? "login" : "close", source);
  if (IsAuthenticated()) SignedIn();
}

Task<> PlatformAuthenticationProvider::LoginInternal() {
  if (IsAuthenticated()) co_return;
  co_await platform_.Authenticate();
  CustomDebug::Log("[AuthenticationService]: Login {} with result: {}", NameOf(Type()),
                   IsAuthenticated() ? "True" : "False");
  if (IsAuthenticated()) SignedIn();
}

void PlatformAuthenticationProvider::ReportPopup(const std::string& reason, const std::string& result,
                                                 const std::string& source) const {
  analytics_.SendEvent("pop_up",
                       {{"pop_up_id", PopupId()}, {"show_reason", reason}, {"result", result}, {"source", source}},
                       false, true);
  analytics_.SendBuffer();
}
void PlatformAuthenticationProvider::SignedIn() const {
  // Read before SetOnce writes the key, or first_start would be 0 every time. The first sign-in
  // sends 1, later ones 0.
  const int isFirst = CustomPrefs::HasKey(kNoFirstPlayKey) ? 0 : 1;
  analytics_.SendEvent("technical", {{"step_name", "05_social_login_success"}, {"first_start", isFirst}}, false, true);
  analytics_.SendBuffer();
  SetOnce(kNoFirstPlayKey, false);
  SetOnce(SuccessKey(), true);
}

std::string PlayGamesPlatformAuthenticationProvider::SignInText() const {
  return LocalizationManager::GetTextByKey(LocalizationKeys::SETTINGS_LABEL_GOOGLEPLAY_LOGIN);
}
std::string SocialPlatformsAuthenticationProvider::SignInText() const {
  return LocalizationManager::GetTextByKey(LocalizationKeys::SETTINGS_LABEL_GAMECENTER_LOGIN);
}
Task<> SocialPlatformsAuthenticationProvider::Initialize() {
  // The key is there once SignedIn has run for this type; before that the platform isn't asked at
  // all.
  if (CustomPrefs::HasKey(SuccessKey())) co_await LoginInternal();
}
