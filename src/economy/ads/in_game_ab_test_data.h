#pragma once
#include "services/ads/advertising_info.h"

// When ads may be shown, tuned from outside.
struct InGameAbTestData : IInGameAdvertisingAbTestData {
  int AfterResultInterstitialLevel = 0, InGameRestartInterstitialLevel = 0;  // matches started before the first one
  int minLevelForVideoShowing = 4;  // until so many matches were started, rewards need no video
  int interstitialMatchDelay = 0;   // matches after an interstitial that end without another
  bool IsMediaSourceConfigApplied = false;
  REFLECT(InGameAbTestData, (AfterResultInterstitialLevel, .remote = "AfterResultInterstitialLevel"),
          (InGameRestartInterstitialLevel, .remote = "InGameRestartInterstitialLevel"))

  bool isNeedShowInterstitialAfterResult() const override;
  bool isNeedShowInGameRestartInterstitial() const override;
};
