/*
 * Signs the player in to the backend, creates an account when none is stored, and deletes it on
 * request. Callers of Initialize() share one run, which follows the network, loads the
 * credentials, connects the channel and creates a profile only if key or id is lacking. When the
 * watcher reports a reachable network, Initialize() is started again. isInitialized_ ends further
 * attempts, both after a success and after a deletion.
 */
#include "backend/profile/user_profile_service.h"

#include <profile.grpc.pb.h>
#include <tb/tb_profile.grpc.pb.h>

#include "core/platform/build_version.h"
#include "core/platform/device_info.h"
#include "engine/log.h"

namespace Wire = Tollwork::Meta::Protocol;

// ---- signing in ----
Task<ProfileInitializationStatus> UserProfileService::Initialize() {
  if (isInitialized_) co_return {.IsSuccess = true};
  // Returns before RunInitialization(), so without a channel no watcher is made and nothing is
  // tried again.
  if (!services_.Channel()) co_return {.IsError = true};
  co_return co_await initialization_.Join([this] { return RunInitialization(); });
}
Task<ProfileInitializationStatus> UserProfileService::RunInitialization() {
  LogInfo("[UserProfileService] Start initialization");
  FollowNetwork();
  ProfileInitializationStatus status;
  // An exception must not leave this method: JoinedWork would then never set its result, and
  // everyone who joined would wait forever.
  try {
    status = co_await SignIn();
  } catch (const std::exception& e) {
    LogWarning("[UserProfileService] Not signed in: {}", e.what());
    status = {.IsError = true, .Exception = std::current_exception()};
  }
  // RunDeletion() may have set the flag while SignIn() was waiting, so a failed run must not clear
  // it.
  isInitialized_ = isInitialized_ || status.IsSuccess;
  co_return status;
}
void UserProfileService::FollowNetwork() {
  // Later runs keep the first watcher and its subscription.
  if (network_) return;
  network_.emplace();
  networkChange_ = network_->NetworkReachabilityStatusChanged.Subscribe([this](NetworkReachability status) {
    if (status != NetworkReachability::NotReachable) InitializeInBackground();
  });
}

Task<ProfileInitializationStatus> UserProfileService::SignIn() {
  // One that is locked away is no reason for a new account.
  if (!co_await profile_.Load()) throw std::runtime_error("the stored key can't be read yet");
  co_await services_.ConnectChannel();
  if (isInitialized_) co_return {.IsSuccess = true};  // the account was deleted meanwhile
  if (HasAccount()) {
    LogInfo("[UserProfileService] Successfully initialize. profileId={}", Printable(profile_.Id()));
    co_return {.IsSuccess = true};
  }
  // Matters only for a new account: with a stored one the method has already returned success
  // above, whatever the watcher says.
  if (network_->NetworkStatus() == NetworkReachability::NotReachable) {
    LogError("[UserProfileService] No connection");
    co_return {.IsError = true, .IsConnectionError = true};
  }
  // The device comes first and is always sent, while a platform that is signed out adds nothing.
  // With two platforms, one of them signed in, the request carries two identities.
  std::vector<std::pair<Platform, std::string>> identities;
  identities.emplace_back(Platform::Device, co_await DeviceInfo::RequestDeviceIdAsync());
  for (const auto* platform : platforms_)
    if (const auto id = platform->UserId()) identities.emplace_back(platform->GetPlatform(), *id);
  if (co_await CreateProfile(identities)) co_return {.IsSuccess = true, .WasAccountCreated = true};

  std::string tried;
  for (const auto& [platform, id] : identities) tried += fmt::format("{} - {}\n", NameOf(platform), id);
  LogError("[UserProfileService]Login attempt failed. Identities:{}", tried);
  co_return {.IsError = true};
}
Task<bool> UserProfileService::CreateProfile(std::vector<std::pair<Platform, std::string>> identities) {
  Wire::DtoCreateProfileRequest request;
  for (const auto& [platform, id] : identities) {
    auto& identity = *request.add_identities();
    // Cast by number, not by name, so renumbering Platform would send another kind of identity.
    identity.set_platform_name(static_cast<Wire::DtoIdentity::Platform>(platform));
    identity.set_uid(id);
  }
  const auto reply =
      co_await services_.Call<Wire::ProfileCreateService, Wire::DtoCreateProfileResponse>("CreateProfile", request);
  if (!reply.status.ok()) {
    Report(reply.status);
    co_return false;
  }
  const auto& key = reply.response.secret_key();
  const auto& id = reply.response.profile().id();
  // A status of OK isn't enough. The check comes before Store(), so a key that couldn't be sent as
  // a header, or an account without an id, is never kept.
  if (!PrefsProfileProvider::IsUsableKey(key) || id.empty()) {
    LogError("[UserProfileService] The backend's answer names no usable account");
    co_return false;
  }
  profile_.Store(key, id);
  LogInfo("[UserProfileService] Profile created. profileId={}", Printable(id));
  co_return true;
}

void UserProfileService::Report(const grpc::Status& status) const {
  const auto code = static_cast<int>(status.error_code());
  const auto text =
      fmt::format("[UserProfileService] The backend refused: {} ({})", Printable(status.error_message()), code);
  LogRpcExceptionsAsErrors ? LogError("{}", text) : LogException("{}", text);
}

// ---- the account ----
GrpcHeaders UserProfileService::Metadata() const {
  GrpcHeaders headers;
  // Without an account the header is left out rather than sent empty.
  if (!profile_.SecretKey().empty()) headers.emplace_back("rpc-secret-id", profile_.SecretKey());
  headers.emplace_back("rpc-client-ver", kBuildVersion);
  return headers;
}
Task<bool> UserProfileService::DeleteAccount() {
  // A second request during a running deletion gets the result of the first and sends no call of
  // its own.
  co_return co_await deletion_.Join([this] { return RunDeletion(); });
}
Task<bool> UserProfileService::RunDeletion() {
  using Wire::Tb::DtoDeleteAccount;
  const auto reply = co_await services_.Call<Wire::Tb::TbProfileService, DtoDeleteAccount::Response>(
      "DeleteAccount", DtoDeleteAccount::Request(), Metadata());
  if (!reply.status.ok()) {
    Report(reply.status);
    co_return false;
  }
  // Cleared only after the backend has confirmed. After a refusal the key is still there, and
  // Metadata() needs it for another attempt.
  profile_.Store("", "");
  isInitialized_ = true;  // or a change of the network would make the account anew before the game ends
  LogInfo("[UserProfileService] Successfully deleted account");
  co_return true;
}
