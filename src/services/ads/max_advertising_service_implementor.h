/*
 * Owns both ads libraries and the modules that show ads through one of them. The remote flag has
 * to be settled before InitModules, which makes the modules for one library, while SetReady may
 * come before or after it.
 */
#pragma once
#include "services/ads/advertising_service.h"
#include "services/ads/http_ads_sdk.h"
#include "services/remote_config/remote_config_service.h"

// The advertising service that serves real ads, by one of two libraries.
class MaxAdvertisingServiceImplementor : public IAdvertisingService {
 public:
  explicit MaxAdvertisingServiceImplementor(RemoteConfigService& remoteConfigService) {
    remoteConfigService.Bind(*this);
  }
  REFLECT(MaxAdvertisingServiceImplementor, (isMeticaEnabled, .remote = "IsMeticaEnabled"))

  bool isMeticaEnabled = false;
  IAdsSdk& MaxSdk() { return maxSdk_; }
  IAdsSdk& MeticaSdk() { return meticaSdk_; }

  void InitModules();  // for the ads that the settings name, of the library chosen now
  bool IsSupportedByCurrentPlatform() const override { return true; }
  std::string ServiceName() const override { return "max"; }
  std::vector<EventAdsImplementor*> SupportedAdsModules() const override;
  void SetReady() override;
  void SetUserConsent(bool isConsentAvailable) override;
  void Initialize() override;

 private:
  void LoadAll() const;
  // Declared before the modules, which keep references to them, so the libraries are destroyed
  // later than their users.
  HttpAdsSdk maxSdk_{"max"}, meticaSdk_{"metica"};
  std::unique_ptr<BannerModuleImplementor> banner_;
  std::unique_ptr<InterstitialModuleImplementor> interstitial_;
  std::unique_ptr<RewardedVideoModuleImplementor> rewardedAd_;
  bool isReady_ = false;
  // Its callback uses the libraries, so it stands last and is destroyed first.
  Subscription consentChanged_;
};
