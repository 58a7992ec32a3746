#pragma once
#include "core/singletons/settings_singleton.h"

// How the program is known to the ads libraries. Without keys, no ad is ever asked for.
struct KxMaxSettings : SettingsSingleton<KxMaxSettings> {
  std::string SdkKey, NeftaDynamicInterstitialId, NeftaDynamicRewardedId, MeticaApiKey, MeticaAppId;
  REFLECT(KxMaxSettings, SdkKey, NeftaDynamicInterstitialId, NeftaDynamicRewardedId, MeticaApiKey, MeticaAppId)
};
