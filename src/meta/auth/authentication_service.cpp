/*
 * Keeps the ways to sign in, one per type, and hands each question to the one it concerns.
 * Provider looks a type up; where there is none, the questions answer false or an empty text.
 * ForcedAuthenticationService stands in front of the same logins and first asks the platform
 * whether the player has refused.
 */
#include "meta/auth/authentication_service.h"

#include "core/logging/custom_debug.h"

void AuthenticationService::RegisterProvider(std::unique_ptr<IAuthenticationProvider> provider) {
  // Taken before the move, since provider is empty afterwards; the error text needs the type as
  // well.
  const auto type = provider->Type();
  if (!providers_.emplace(type, std::move(provider)).second)
    throw std::logic_error("a provider of type " + NameOf(type) + " is registered already");
}
// Compares the object's real class, so a provider derived from the wanted class isn't found.
IAuthenticationProvider* AuthenticationService::FindProvider(const std::type_info& exactClass) const {
  for (const auto& [type, provider] : providers_)
    if (const auto& known = *provider; typeid(known) == exactClass) return provider.get();
  return nullptr;
}
IAuthenticationProvider* AuthenticationService::Provider(AuthenticationType type) const {
  const auto found = providers_.find(type);
  if (found != providers_.end()) return found->second.get();
  CustomDebug::Log("[AuthenticationService]: Provider {} not found", NameOf(type));
  return nullptr;
}

Task<> AuthenticationService::Initialize(AuthenticationType targetType) {
  // Set even when no such provider is registered: calls without a type look for this one from here
  // on.
  targetType_ = targetType;
  if (auto* provider = Provider(targetType)) co_await provider->Initialize();
}
Task<> AuthenticationService::Login(LoginResult result, std::string reason, std::string source) {
  return Login(targetType_, std::move(result), std::move(reason), std::move(source));
}
Task<> AuthenticationService::Login(AuthenticationType type, LoginResult result, std::string reason,
                                    std::string source) {
  // With no provider the task ends here and result isn't called.
  if (auto* provider = Provider(type)) co_await provider->Login(result, reason, source);
}

bool AuthenticationService::IsLoginProcess(AuthenticationType type) const {
  const auto* provider = Provider(type);
  return provider && provider->IsProcess();
}
bool AuthenticationService::IsManualAuthenticateEnabled(AuthenticationType type) const {
  const auto* provider = Provider(type);
  return provider && provider->IsManualAuthenticateEnabled();
}
bool AuthenticationService::IsAuthenticated(AuthenticationType type) const {
  const auto* provider = Provider(type);
  return provider && provider->IsAuthenticated();
}
std::string AuthenticationService::GetUserName(AuthenticationType type) const {
  const auto* provider = Provider(type);
  return provider ? provider->UserName() : "";
}
std::string AuthenticationService::GetSignInText(AuthenticationType type) const {
  const auto* provider = Provider(type);
  return provider ? provider->SignInText() : "";
}

// ---- without the player's own wish ----
bool ForcedAuthenticationService::IsRefused(const LoginResult& result) const {
  // False lets the login go on. True means that result, if there is one, has already heard false,
  // so the caller must not call it again.
  if (!platform_.IsRefused()) return false;
  if (result) result(false);
  return true;
}
Task<> ForcedAuthenticationService::Login(LoginResult result, std::string reason, std::string source) {
  // Once the player has closed the local name window, this no longer opens it.
  // AuthenticationService::Login still does, and a name given there lifts the refusal.
  if (!IsRefused(result)) co_await authentication_.Login(result, reason, source);
}
Task<> ForcedAuthenticationService::Login(AuthenticationType type, LoginResult result, std::string reason,
                                          std::string source) {
  if (!IsRefused(result)) co_await authentication_.Login(type, result, reason, source);
}
