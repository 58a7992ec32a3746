/*
 * Offers signing in to the rest of the game, whichever way is in use. Providers are registered
 * first, then Initialize picks the target, and calls without a type mean that one.
 * IAuthenticationService serves what the player does himself, IForcedAuthenticationService what
 * the game does unasked; the second passes its logins on to the first unless the player has
 * refused. ISocialService only hands out the first.
 */
#pragma once
#include <map>
#include <memory>

#include "meta/auth/authentication_provider.h"

class IAuthenticationService {
 public:
  virtual ~IAuthenticationService() = default;
  // Without a type they go to the target, which Initialize names and signs in silently.
  virtual Task<> Initialize(AuthenticationType targetType) = 0;
  virtual Task<> Login(LoginResult result, std::string reason, std::string source) = 0;
  // Goes to the given type and leaves the target as it is.
  virtual Task<> Login(AuthenticationType type, LoginResult result, std::string reason, std::string source) = 0;
  // A silent sign-in doesn't count: only a provider's Login marks itself as in process.
  virtual bool IsLoginProcess() const = 0;
  virtual bool IsLoginProcess(AuthenticationType type) const = 0;
  virtual bool IsManualAuthenticateEnabled() const = 0;  // by the player's own wish
  virtual bool IsManualAuthenticateEnabled(AuthenticationType type) const = 0;
  // Takes the provider over; a second one of the same type is answered with std::logic_error.
  virtual void RegisterProvider(std::unique_ptr<IAuthenticationProvider> provider) = 0;  // one of each type
  virtual bool IsAuthenticated() const = 0;
  virtual bool IsAuthenticated(AuthenticationType type) const = 0;
  virtual std::string GetUserName() const = 0;
  virtual std::string GetUserName(AuthenticationType type) const = 0;
  virtual std::string GetSignInText() const = 0;
  virtual std::string GetSignInText(AuthenticationType type) const = 0;

  // T must be the registered provider's own class: a base such as PlatformAuthenticationProvider
  // finds nothing. On false the pointer is set to null, whatever it held before. The service stays
  // the owner.
  template <class T>
  bool TryGetProvider(T*& provider) const {
    provider = static_cast<T*>(FindProvider(typeid(T)));
    return provider != nullptr;
  }

 protected:
  // An override must return an object of exactly this class or null, because TryGetProvider casts
  // without checking.
  virtual IAuthenticationProvider* FindProvider(const std::type_info& exactClass) const = 0;
};

// For who needs the player's name now, unasked: the world ranking. A no holds until the next start.
class IForcedAuthenticationService {
 public:
  virtual ~IForcedAuthenticationService() = default;
  virtual Task<> Login(LoginResult result, std::string reason, std::string source) = 0;
  virtual Task<> Login(AuthenticationType type, LoginResult result, std::string reason, std::string source) = 0;
  virtual std::string GetUserName() const = 0;
  virtual std::string GetUserName(AuthenticationType type) const = 0;
};

// The forms without a type pass targetType_ to the forms with one, so a rule changed there holds
// for both.
class AuthenticationService : public IAuthenticationService {
 public:
  Task<> Initialize(AuthenticationType targetType) override;
  Task<> Login(LoginResult result, std::string reason, std::string source) override;
  Task<> Login(AuthenticationType type, LoginResult result, std::string reason, std::string source) override;
  bool IsLoginProcess() const override { return IsLoginProcess(targetType_); }
  bool IsLoginProcess(AuthenticationType type) const override;
  bool IsManualAuthenticateEnabled() const override { return IsManualAuthenticateEnabled(targetType_); }
  bool IsManualAuthenticateEnabled(AuthenticationType type) const override;
  void RegisterProvider(std::unique_ptr<IAuthenticationProvider> provider) override;
  bool IsAuthenticated() const override { return IsAuthenticated(targetType_); }
  bool IsAuthenticated(AuthenticationType type) const override;
  std::string GetUserName() const override { return GetUserName(targetType_); }
  std::string GetUserName(AuthenticationType type) const override;
  std::string GetSignInText() const override { return GetSignInText(targetType_); }
  std::string GetSignInText(AuthenticationType type) const override;

 protected:
  IAuthenticationProvider* FindProvider(const std::type_info& exactClass) const override;

 private:
  IAuthenticationProvider* Provider(AuthenticationType type) const;  // tells when there is none
  // The map owns the providers through unique_ptr, so pointers already handed out stay good when
  // more are registered.
  std::map<AuthenticationType, std::unique_ptr<IAuthenticationProvider>> providers_;
  // Stands until Initialize names another: calls without a type before that go to the
  // SocialPlatforms provider.
  AuthenticationType targetType_ = AuthenticationType::SocialPlatforms;
};

// Puts the refusal check before both logins. The names are read without it, since reading them
// asks nobody.
class ForcedAuthenticationService : public IForcedAuthenticationService {
 public:
  ForcedAuthenticationService(IAuthenticationService& authentication, IGamesPlatform& platform)
      : authentication_(authentication), platform_(platform) {}
  Task<> Login(LoginResult result, std::string reason, std::string source) override;
  Task<> Login(AuthenticationType type, LoginResult result, std::string reason, std::string source) override;
  std::string GetUserName() const override { return authentication_.GetUserName(); }
  std::string GetUserName(AuthenticationType type) const override { return authentication_.GetUserName(type); }

 private:
  bool IsRefused(const LoginResult& result) const;  // tells it, too
  // Both references are borrowed and must outlive this object. The platform has to be the one that
  // the providers ask, or a refusal given there wouldn't be seen here.
  IAuthenticationService& authentication_;
  IGamesPlatform& platform_;
};

// The game's way to the player's friends and name outside of it.
class ISocialService {
 public:
  virtual ~ISocialService() = default;
  virtual IAuthenticationService& Authentication() const = 0;
};
class SocialService : public ISocialService {
 public:
  explicit SocialService(IAuthenticationService& authentication) : authentication_(authentication) {}
  IAuthenticationService& Authentication() const override { return authentication_; }

 private:
  IAuthenticationService& authentication_;
};
