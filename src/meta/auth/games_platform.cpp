/*
 * Signs in on this computer with a name kept in the preferences: Authenticate reads it back,
 * ManuallyAuthenticate asks for it and stores it. A name_ that isn't empty is what counts as
 * signed in.
 */
#include "meta/auth/games_platform.h"

#include "core/platform/device_info.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/outside_service.h"
#include "meta/auth/player_name_window.h"
#include "meta/leaderboard/leaderboard_api_client.h"

std::string LocalGamesPlatform::PlayerId() const {
  std::string id;
  DeviceInfo::RequestDeviceId([&](const std::string& deviceId) { id = deviceId; });
  return id;
}

Task<SignInStatus> LocalGamesPlatform::Authenticate() {
  if (!co_await Outside::Ask(OutsideService::SignIn)) co_return SignInStatus::InternalError;
  name_ = CustomPrefs::GetString(NameKey);
  co_return IsAuthenticated() ? SignInStatus::Success : SignInStatus::Canceled;
}

bool LocalGamesPlatform::CanAsk() const { return LeaderboardSettings::Instance().HasServer(); }
Task<SignInStatus> LocalGamesPlatform::ManuallyAuthenticate() {
  // Ends before the window opens and leaves isRefused_ alone, so a missing server doesn't count as
  // the player's no.
  if (!CanAsk()) co_return SignInStatus::Canceled;
  const std::string name = co_await PlayerNameWindow::Ask();
  // An empty name is the no that ForcedAuthenticationService respects; a name given later takes it
  // back.
  isRefused_ = name.empty();
  if (isRefused_) co_return SignInStatus::Canceled;
  CustomPrefs::SetString(NameKey, name, true);
  name_ = name;
  co_return SignInStatus::Success;
}
