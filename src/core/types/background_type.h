#pragma once
#include "engine/reflect/enum.h"

// The places of the road. Bits, so that a mask can name several.
ENUM_FLAGS(BackgroundType, StartLocation = 1, SnowArcticLocation = 2, IceArcticLocation = 4, TundraLocation = 8,
           MarioLocation = 16, ColonyLocation = 32, Cosmos = 64)
