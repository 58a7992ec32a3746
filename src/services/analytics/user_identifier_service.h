#pragma once
#include "backend/profile/application_identity.h"
#include "core/logging/custom_debug.h"

// The one id that every outside service gets for this player.
class IUserIdentifierService {
 public:
  virtual ~IUserIdentifierService() = default;
  virtual const std::string& UserId() const = 0;  // empty while it isn't known
  virtual Task<> Initialize() = 0;
};

class UserIdentifierService : public IUserIdentifierService {
 public:
  const std::string& UserId() const override { return userId_; }
  Task<> Initialize() override {
    const auto result = co_await ApplicationIdentity::RequestAsync();
    if (!result.IsSuccess) co_return;
    userId_ = result.Result;
    CustomDebug::Log("[UserIdentifier]: Successfully initialized with userId: {}", userId_);
  }

 private:
  std::string userId_;
};
