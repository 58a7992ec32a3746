/*
 * Creates the ad modules for the library chosen and starts their loading once both the modules and
 * the game are there, in whichever order that happens. Consent goes to both libraries, whichever
 * of them shows the ads.
 */
#include "services/ads/max_advertising_service_implementor.h"

#include "services/ads/max_settings.h"
#include "services/ads/mediation_modules.h"
#include "services/consent/user_consent_manager.h"

void MaxAdvertisingServiceImplementor::InitModules() {
  const auto& settings = KxMaxSettings::Instance();
  // The choice is read only here, so a later change of the flag doesn't touch modules already
  // made.
  const auto family = isMeticaEnabled ? SdkFamily{"Metica", meticaSdk_, false} : SdkFamily{"Max", maxSdk_};
  if (settings.IsBannerEnabled && !settings.BannerId.empty()) banner_ = MakeBannerModule(*this, family);
  if (settings.IsInterstitialEnabled && !settings.InterstitialId.empty())
    interstitial_ = MakeInterstitialModule(*this, family);
  if (settings.IsRewardedEnabled && !settings.RewardedId.empty()) rewardedAd_ = MakeRewardedAdModule(*this, family);
  if (isReady_) LoadAll();
}
std::vector<EventAdsImplementor*> MaxAdvertisingServiceImplementor::SupportedAdsModules() const {
  std::vector<EventAdsImplementor*> modules{banner_.get(), interstitial_.get(), rewardedAd_.get()};
  // Kinds that were not made are null and must not reach the callers.
  std::erase(modules, nullptr);
  return modules;
}

// The game may be there before the modules.
void MaxAdvertisingServiceImplementor::SetReady() {
  // Only the first call loads; modules made after it are loaded by InitModules.
  if (!std::exchange(isReady_, true)) LoadAll();
}
void MaxAdvertisingServiceImplementor::LoadAll() const {
  if (interstitial_) interstitial_->LoadInterstitial();
  if (rewardedAd_) rewardedAd_->LoadRewardedAd();
  if (banner_) banner_->LoadBanner();
}

void MaxAdvertisingServiceImplementor::SetUserConsent(bool isConsentAvailable) {
  maxSdk_.SetHasUserConsent(isConsentAvailable);
  meticaSdk_.SetHasUserConsent(isConsentAvailable);
}
void MaxAdvertisingServiceImplementor::Initialize() {
  consentChanged_ = UserConsentManager::Instance().GdprConsentChanged.Subscribe(
      [this](bool hasConsent) { SetUserConsent(hasConsent); });
  // Raised at once, without waiting for an answer from either library.
  OnServiceInitialized.Raise(*this, InitializationStatus::Success);
}
