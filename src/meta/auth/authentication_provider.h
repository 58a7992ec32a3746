#pragma once
#include <functional>

#include "meta/auth/games_platform.h"

class IAnalyticsSenderService;

ENUM(AuthenticationType, None = 0, SocialPlatforms = 1, PlayGamesPlatform = 2)
using LoginResult = std::function<void(bool)>;  // whether the player is signed in now; may be empty

// One way to sign in.
class IAuthenticationProvider {
 public:
  virtual ~IAuthenticationProvider() = default;
  virtual AuthenticationType Type() const = 0;
  virtual bool IsAuthenticated() const = 0;
  virtual std::string UserName() const = 0;
  virtual std::string SignInText() const = 0;
  virtual bool IsProcess() const = 0;  // the player is being asked
  virtual bool IsManualAuthenticateEnabled() const = 0;
  virtual Task<> Initialize() = 0;                                                       // signs in silently
  virtual Task<> Login(LoginResult result, std::string reason, std::string source) = 0;  // asks the player
};

// What the ways to sign in share: one question at a time, and what is reported and remembered of it.
class PlatformAuthenticationProvider : public IAuthenticationProvider {
 public:
  PlatformAuthenticationProvider(IGamesPlatform& platform, IAnalyticsSenderService& analytics)
      : platform_(platform), analytics_(analytics) {}
  bool IsAuthenticated() const override { return platform_.IsAuthenticated(); }
  std::string UserName() const override { return IsAuthenticated() ? platform_.DisplayName() : ""; }
  bool IsProcess() const override { return isProcess_; }
  Task<> Login(LoginResult result, std::string reason, std::string source) override;

 protected:
  virtual const char* PopupId() const = 0;
  virtual Task<SignInStatus> Ask() = 0;
  std::string SuccessKey() const { return NameOf(Type()) + "_login_success"; }
  Task<> LoginInternal();  // silently
  IGamesPlatform& platform_;

 private:
  void ReportPopup(const std::string& reason, const std::string& result, const std::string& source) const;
  void SignedIn() const;
  IAnalyticsSenderService& analytics_;
  bool isProcess_ = false;
};

// With the platform's games services.
class PlayGamesPlatformAuthenticationProvider : public PlatformAuthenticationProvider {
 public:
  using PlatformAuthenticationProvider::PlatformAuthenticationProvider;
  AuthenticationType Type() const override { return AuthenticationType::PlayGamesPlatform; }
  std::string UserId() const { return IsAuthenticated() ? platform_.PlayerId() : ""; }
  std::string SignInText() const override;
  bool IsManualAuthenticateEnabled() const override { return platform_.CanAsk(); }
  Task<> Initialize() override { return LoginInternal(); }

 protected:
  const char* PopupId() const override { return "play_games"; }
  Task<SignInStatus> Ask() override { return platform_.ManuallyAuthenticate(); }
};

// With whomever the system knows as its user. Silent at the start until it has worked once.
class SocialPlatformsAuthenticationProvider : public PlatformAuthenticationProvider {
 public:
  using PlatformAuthenticationProvider::PlatformAuthenticationProvider;
  AuthenticationType Type() const override { return AuthenticationType::SocialPlatforms; }
  std::string SignInText() const override;
  bool IsManualAuthenticateEnabled() const override { return false; }
  Task<> Initialize() override;

 protected:
  const char* PopupId() const override { return "social"; }
  Task<SignInStatus> Ask() override { return platform_.Authenticate(); }
};
