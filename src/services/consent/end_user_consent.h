#pragma once
#include "engine/reflect/enum.h"

ENUM(ConsentStatus, Unspecified = 0, Granted = 1, Denied = 2)

// What the engine's own services may do with the player's data.
struct EndUserConsent {
  static inline ConsentStatus adsIntent = ConsentStatus::Unspecified, analyticsIntent = ConsentStatus::Unspecified;
};
