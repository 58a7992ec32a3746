#pragma once
#include "services/ads/advertising_editor_settings.h"

ENUM(DeviceOrientation, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight)

// Where a banner lies, in pixels: by its middle, from a point given in shares of the screen.
struct BannerLayout {
  Vec2 anchor, shift, size;
  static BannerLayout Of(const CustomBannerSettings& settings, DeviceOrientation orientation);
};
