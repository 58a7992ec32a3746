#pragma once
#include "engine/reflect/enum.h"

ENUM_FLAGS(AdModule, None = 0, RewardedVideo = 1, Interstitial = 2, Banner = 4)

// How a request for an ad ended. Skip: the player closed it before it counted as watched.
ENUM(AdActionResultType, Error = 0, Success = 1, Skip = 2, NoInternet = 3, NotAvailable = 4)
