#pragma once
#include "core/singletons/settings_singleton.h"

// How the program is known to the ads libraries, and which ads it shows. Without keys, none is ever asked for.
struct KxMaxSettings : SettingsSingleton<KxMaxSettings> {
  std::string serverAddress;  // see HttpAdsSdk
  std::string SdkKey, NeftaDynamicInterstitialId, NeftaDynamicRewardedId, MeticaApiKey, MeticaAppId;
  bool IsBannerEnabled = true, IsInterstitialEnabled = true, IsRewardedEnabled = true;
  std::string BannerId, InterstitialId, RewardedId;
  float BannerRefreshInterval = 10;                  // seconds
  int BannerPosition = 7, MeticaBannerPosition = 7;  // places of a 3 by 3 grid, by rows; 7: bottom centre
  int PhoneBannerWidth = 320, TabletBannerWidth = 728;
  bool EnableAdaptiveBanners = false, ForceBanners = false, ShouldStopAutoRefreshOnAdExpand = true;
  REFLECT(KxMaxSettings, serverAddress, SdkKey, NeftaDynamicInterstitialId, NeftaDynamicRewardedId, MeticaApiKey,
          MeticaAppId, IsBannerEnabled, BannerId, BannerRefreshInterval, IsInterstitialEnabled, InterstitialId,
          IsRewardedEnabled, RewardedId, BannerPosition, MeticaBannerPosition, PhoneBannerWidth, TabletBannerWidth,
          EnableAdaptiveBanners, ForceBanners, ShouldStopAutoRefreshOnAdExpand)
};
