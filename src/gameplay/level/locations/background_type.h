#pragma once
#include "engine/reflect/enum.h"

// Bits, so that a mask can name several.
ENUM_FLAGS(BackgroundType, StartLocation = 1, SnowArcticLocation = 2, IceArcticLocation = 4, TundraLocation = 8,
           MarioLocation = 16, ColonyLocation = 32, Cosmos = 64)

// How much wider or narrower the gaps between obstacles are in a location.
struct BackgroundOffsetMultiplierSetting {
  BackgroundType backgroundType = BackgroundType::StartLocation;
  float offsetMultiplier = 1;
  REFLECT(BackgroundOffsetMultiplierSetting, backgroundType, offsetMultiplier)
};
float OffsetMultiplierOf(const std::vector<BackgroundOffsetMultiplierSetting>& settings, BackgroundType type);
