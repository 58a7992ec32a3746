#pragma once
#include "core/types/background_type.h"

// How much wider or narrower the gaps between obstacles are in a location.
struct BackgroundOffsetMultiplierSetting {
  BackgroundType backgroundType = BackgroundType::StartLocation;
  float offsetMultiplier = 1;
  REFLECT(BackgroundOffsetMultiplierSetting, backgroundType, offsetMultiplier)
};
float OffsetMultiplierOf(const std::vector<BackgroundOffsetMultiplierSetting>& settings, BackgroundType type);
