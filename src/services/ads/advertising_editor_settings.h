#pragma once
#include "core/singletons/settings_singleton.h"
#include "engine/math/vec2.h"
#include "engine/platform/input.h"
#include "services/ads/ad_types.h"

ENUM(BannerSizeType, BannerType_320x50 = 0, BannerType_300x250 = 1, BannerType_728x90 = 2, BannerType_160x600 = 3,
     BannerType_Custom = 4)
ENUM(BannerPosition, Top = 0, Bottom = 1, TopLeft = 2, TopRight = 3, BottomLeft = 4, BottomRight = 5)
ENUM(DeviceDPI, None = 0, Iphone5 = 326, Iphone7Plus = 401, IphoneX = 463, IphoneXr = 324, IphoneXsMax = 456,
     SamsungS8 = 568, XiaomiRN5 = 403, Custom = 465)

// A key that ends an ad, for testers.
struct AdCloseStatusHotKey {
  Key hotkey = Key::Escape;
  AdActionResultType closeResultType = AdActionResultType::Success;
  REFLECT(AdCloseStatusHotKey, hotkey, closeResultType)
};
struct AdModuleSettings {
  int firstLoadDelay = 1, reloadDelay = 2;  // seconds
  // The inner braces make one default entry, so Escape ends the ad with Success unless the
  // settings say otherwise. An empty pair would give no key at all.
  std::vector<AdCloseStatusHotKey> hotKeys{{}};
  REFLECT(AdModuleSettings, firstLoadDelay, reloadDelay, hotKeys)
};

struct CustomBannerSettings : AdModuleSettings {
  BannerSizeType sizeType = BannerSizeType::BannerType_320x50;
  BannerPosition position = BannerPosition::Bottom;
  Vec2 customBannerSize;
  bool useNotchArea = true, useHomeButtonArea = true;
  float notchAreaSize = 63, homeButtonAreaSize = 44;
  DeviceDPI currentDeviceDPI = DeviceDPI::IphoneX;
  int customDeviceDPI = 0;
  REFLECT(CustomBannerSettings, sizeType, position, customBannerSize, useNotchArea, notchAreaSize, useHomeButtonArea,
          homeButtonAreaSize, currentDeviceDPI, customDeviceDPI)

  float NotchAreaSize() const { return useNotchArea ? notchAreaSize : 0; }
  // As with the notch above, a switched-off area counts as 0 while its number stays stored, so
  // read the method and not the field.
  float HomeButtonAreaSize() const { return useHomeButtonArea ? homeButtonAreaSize : 0; }
  // A named device's enumerator is itself the DPI, so IphoneX gives 463. None and Custom use
  // customDeviceDPI instead: 300 gives 300, and 0 counts as not set and falls back to 463.
  int CurrentDeviceDPI() const {
    if (currentDeviceDPI != DeviceDPI::Custom && currentDeviceDPI != DeviceDPI::None)
      return static_cast<int>(currentDeviceDPI);
    return customDeviceDPI == 0 ? static_cast<int>(DeviceDPI::IphoneX) : customDeviceDPI;
  }
};

struct VideoSettings {
  float fullScreenAdDuration = 15, interstitialCloseButtonDelay = 5;  // seconds
  bool shouldUseUnscaledDeltaTime = false;
  REFLECT(VideoSettings, fullScreenAdDuration, interstitialCloseButtonDelay, shouldUseUnscaledDeltaTime)
};

// The ads that stand in for real ones.
struct AdvertisingEditorSettings : SettingsSingleton<AdvertisingEditorSettings> {
  // Flags joined into one value, so a single field names several kinds.
  AdModule supportedModules = AdModule::RewardedVideo | AdModule::Interstitial | AdModule::Banner;
  CustomBannerSettings customBannerSettings;
  VideoSettings videoSettings;
  AdModuleSettings interstitialModuleSettings, rewardedVideoModuleSettings;
  REFLECT(AdvertisingEditorSettings, supportedModules, customBannerSettings, videoSettings, interstitialModuleSettings,
          rewardedVideoModuleSettings)
};
