#pragma once
#include "engine/reflect/enum.h"

ENUM(BoostersMenuType, Compact = 10, Extended = 20)
ENUM(BoostersMenuSide, Right = 10, Left = 20)

// Which boosters menu there is, and where. Tuned from outside under "BoostersMenuConfig".
struct BoostersMenuConfig {
  BoostersMenuSide side = BoostersMenuSide::Right;
  BoostersMenuType type = BoostersMenuType::Extended;
  REFLECT(BoostersMenuConfig, side, type)
};
