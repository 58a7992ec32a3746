#pragma once
#include "engine/log.h"
#include "engine/reflect/json.h"

ENUM(BoostersMenuType, Compact = 10, Extended = 20)
ENUM(BoostersMenuSide, Right = 10, Left = 20)

// Which boosters menu there is, and where. Tuned from outside under "BoostersMenuConfig".
struct BoostersMenuConfig {
  BoostersMenuSide side = BoostersMenuSide::Right;
  BoostersMenuType type = BoostersMenuType::Extended;
  REFLECT(BoostersMenuConfig, side, type)

  static BoostersMenuConfig Read(const std::string& json) {
    if (json.empty()) return {};
    JsonSource source{.file = "BoostersMenuConfig", .strict = false};
    const auto config = FromJson<BoostersMenuConfig>(json, source);
    for (const auto& problem : source.problems) LogWarning("{}", problem);
    return config;
  }
};
