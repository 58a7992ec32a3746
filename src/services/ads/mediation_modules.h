#pragma once
#include "services/ads/ads_sdk.h"
#include "services/ads/advertising_service.h"

// A library and where the two differ.
struct SdkFamily {
  std::string name;
  IAdsSdk& sdk;
  bool isTold = true;  // the placement of each show, and how banners should look
};

// One module for each kind of ad of a library.
std::unique_ptr<BannerModuleImplementor> MakeBannerModule(IAdvertisingService& service, const SdkFamily& family);
std::unique_ptr<InterstitialModuleImplementor> MakeInterstitialModule(IAdvertisingService& service,
                                                                      const SdkFamily& family);
std::unique_ptr<RewardedVideoModuleImplementor> MakeRewardedAdModule(IAdvertisingService& service,
                                                                     const SdkFamily& family);
