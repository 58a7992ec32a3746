#include "meta/auth/authentication_service.h"

#include "core/logging/custom_debug.h"
#include "core/util/outside_service.h"

void AuthenticationService::RegisterProvider(std::unique_ptr<IAuthenticationProvider> provider) {
  const auto type = provider->Type();
  if (!providers_.emplace(type, std::move(provider)).second)
    throw std::logic_error("a provider of type " + NameOf(type) + " is registered already");
}
Task<> AuthenticationService::Initialize(AuthenticationType targetType) {
  targetType_ = targetType;
  if (auto* provider = Target()) co_await provider->Initialize();
}
bool AuthenticationService::IsAuthenticated() const {
  const auto* provider = Target();
  return provider && provider->IsAuthenticated();
}
IAuthenticationProvider* AuthenticationService::Target() const {
  const auto found = providers_.find(targetType_);
  if (found != providers_.end()) return found->second.get();
  CustomDebug::LogWarning("[AuthenticationService]: Provider {} not found", NameOf(targetType_));
  return nullptr;
}

Task<> PlayGamesPlatformAuthenticationProvider::Initialize() { co_await Outside::Ask(OutsideService::SignIn); }
