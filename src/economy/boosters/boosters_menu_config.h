#pragma once
#include "engine/reflect/outside_text.h"

ENUM(BoostersMenuType, Compact = 10, Extended = 20)
ENUM(BoostersMenuSide, Right = 10, Left = 20)

// Which boosters menu there is, and where. Tuned from outside under "BoostersMenuConfig".
struct BoostersMenuConfig {
  BoostersMenuSide side = BoostersMenuSide::Right;
  BoostersMenuType type = BoostersMenuType::Extended;
  REFLECT(BoostersMenuConfig, side, type)

  static BoostersMenuConfig Read(const std::string& json) {
    BoostersMenuConfig config;
    ReadOutsideText("BoostersMenuConfig", json, config);
    return config;
  }
};
