#pragma once
#include "backend/profile/grpc_services_provider.h"
#include "backend/profile/profile_network_watcher.h"
#include "backend/profile/profile_provider.h"

struct ProfileInitializationStatus {
  bool IsSuccess = false, IsError = false, IsConnectionError = false, WasAccountCreated = false;
  std::exception_ptr Exception;
};

// Numbered as on the wire.
ENUM(Platform, NotSet = 0, Device = 1, GooglePlay = 2, AppleId = 3, AppleGameCenter = 4, Facebook = 5, Telegram = 6)

// A further way to recognise the player, beside the device.
class ISocialPlatform {
 public:
  virtual ~ISocialPlatform() = default;
  virtual std::optional<std::string> UserId() const = 0;  // nothing while signed out
  virtual Platform GetPlatform() const = 0;
};

// Work that goes on though its callers are gone. Who asks meanwhile joins it.
template <class T>
class JoinedWork {
 public:
  Task<T> Join(std::function<Task<T>()> begin) {
    if (!work_ || work_->Done()) {
      result_ = std::make_shared<std::optional<T>>();
      work_.emplace(Finish(begin(), result_));
    }
    const auto result = result_;
    co_await Until([&] { return result->has_value(); });
    co_return **result;
  }

 private:
  static Task<> Finish(Task<T> work, std::shared_ptr<std::optional<T>> result) { *result = co_await work; }
  std::shared_ptr<std::optional<T>> result_;
  std::optional<Task<>> work_;
};

// The player's account on the backend: made from the device's id on the first start, kept after that.
// Without a configured backend there is none, and nothing waits for it.
class UserProfileService {
 public:
  UserProfileService(GrpcServicesProvider& services, IProfileProvider& profile,
                     std::vector<ISocialPlatform*> platforms = {})
      : services_(services), profile_(profile), platforms_(std::move(platforms)) {}

  Task<ProfileInitializationStatus> Initialize();  // the device's id may leave from here on
  void InitializeInBackground() { background_.emplace(Initialize()); }
  bool IsInitialized() const { return isInitialized_; }
  bool HasAccount() const { return !profile_.SecretKey().empty() && !profile_.Id().empty(); }
  const std::string& UserProfileId() const { return profile_.Id(); }
  Task<bool> DeleteAccount();            // whether it is gone; the game must end then
  GrpcHeaders Metadata() const;          // of the calls that belong to the account
  bool LogRpcExceptionsAsErrors = true;  // else they count as crashes

 private:
  Task<ProfileInitializationStatus> RunInitialization();
  Task<ProfileInitializationStatus> SignIn();
  Task<bool> CreateProfile(std::vector<std::pair<Platform, std::string>> identities);
  Task<bool> RunDeletion();
  void FollowNetwork();
  void Report(const grpc::Status& status) const;

  GrpcServicesProvider& services_;
  IProfileProvider& profile_;
  std::vector<ISocialPlatform*> platforms_;
  std::optional<ProfileNetworkWatcher> network_;
  Subscription networkChange_;
  bool isInitialized_ = false;
  JoinedWork<ProfileInitializationStatus> initialization_;
  JoinedWork<bool> deletion_;
  std::optional<Task<ProfileInitializationStatus>> background_;
};
