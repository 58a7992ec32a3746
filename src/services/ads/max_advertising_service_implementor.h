#pragma once
#include "services/ads/ads_sdk.h"
#include "services/analytics/remote_config_service.h"

// The advertising service that serves real ads, by one of two libraries.
class MaxAdvertisingServiceImplementor {
 public:
  explicit MaxAdvertisingServiceImplementor(RemoteConfigService& remoteConfigService) {
    remoteConfigService.Bind(*this);
  }
  REFLECT(MaxAdvertisingServiceImplementor, (isMeticaEnabled, .remote = "IsMeticaEnabled"))

  bool isMeticaEnabled = false;
  IAdsSdk& MaxSdk() { return maxSdk_; }
  IAdsSdk& MeticaSdk() { return meticaSdk_; }

  Task<AdActionResultType> ShowRewardedVideo(std::string placement) {
    return (isMeticaEnabled ? meticaSdk_ : maxSdk_).ShowRewardedVideo(std::move(placement));
  }

  void InitModules() {}
  void SetUserConsent(bool isConsentAvailable) { maxSdk_.SetHasUserConsent(isConsentAvailable); }
  void SetReady() {}  // the game is there: ads may load

 private:
  LocalAdsSdk maxSdk_, meticaSdk_;
};
