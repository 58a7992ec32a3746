#pragma once
#include "engine/reflect/reflect.h"

// When ads may be shown, tuned from outside.
struct InGameAbTestData {
  int AfterResultInterstitialLevel = 0, InGameRestartInterstitialLevel = 0;  // matches played before the first one
  float afterResultInterstitialCooldown = 0, inGameRestartInterstitialCooldown = 0;  // seconds
  float afterRewardedVideoInterstitialCooldown = 0;
  int minLevelForBannerShowing = 0, IsBannerEnabled = 1;
  int minLevelForVideoShowing = 4;  // until so many matches were started, rewards need no video
  int interstitialMatchDelay = 0;   // matches after an interstitial that end without another
  bool IsMediaSourceConfigApplied = false;
  REFLECT(InGameAbTestData, (AfterResultInterstitialLevel, .remote = "AfterResultInterstitialLevel"),
          (afterResultInterstitialCooldown, .remote = "AfterResultInterstitialCooldown"),
          (InGameRestartInterstitialLevel, .remote = "InGameRestartInterstitialLevel"),
          (inGameRestartInterstitialCooldown, .remote = "InGameRestartInterstitialCooldown"),
          (afterRewardedVideoInterstitialCooldown, .remote = "AfterRewardedVideoInterstitialCooldown"),
          (minLevelForBannerShowing, .remote = "BannerLevel"), (IsBannerEnabled, .remote = "BannerEnabled"))
};
