#pragma once
#include <map>
#include <memory>

#include "engine/reflect/enum.h"
#include "engine/time/task.h"

ENUM(AuthenticationType, None = 0, SocialPlatforms = 1, PlayGamesPlatform = 2)

// One way to sign in.
class IAuthenticationProvider {
 public:
  virtual ~IAuthenticationProvider() = default;
  virtual AuthenticationType Type() const = 0;
  virtual bool IsAuthenticated() const = 0;
  virtual Task<> Initialize() = 0;  // signs in silently
};

class IAuthenticationService {
 public:
  virtual ~IAuthenticationService() = default;
  virtual void RegisterProvider(std::unique_ptr<IAuthenticationProvider> provider) = 0;  // one of each type
  virtual Task<> Initialize(AuthenticationType targetType) = 0;
  virtual bool IsAuthenticated() const = 0;
  // Signing in by the player's own wish, where the platform has that.
  virtual bool IsManualAuthenticateEnabled() const { return false; }
  virtual bool IsLoginProcess() const { return false; }
  virtual std::string GetSignInText() const { return ""; }
  virtual Task<> Login(std::string /*reason*/, std::string /*source*/) { co_return; }
};

class AuthenticationService : public IAuthenticationService {
 public:
  void RegisterProvider(std::unique_ptr<IAuthenticationProvider> provider) override;
  Task<> Initialize(AuthenticationType targetType) override;
  bool IsAuthenticated() const override;

 private:
  IAuthenticationProvider* Target() const;
  std::map<AuthenticationType, std::unique_ptr<IAuthenticationProvider>> providers_;
  AuthenticationType targetType_ = AuthenticationType::SocialPlatforms;
};

// Signs in with the platform's game services; on a desktop nobody ever is.
class PlayGamesPlatformAuthenticationProvider : public IAuthenticationProvider {
 public:
  AuthenticationType Type() const override { return AuthenticationType::PlayGamesPlatform; }
  bool IsAuthenticated() const override { return false; }
  Task<> Initialize() override;
};
