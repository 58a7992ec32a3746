#pragma once
#include "core/singletons/settings_singleton.h"
#include "engine/math/vec2.h"

// How slow and how fast the ground sends the flyer on, by axis.
class LevelSettings : public SettingsSingleton<LevelSettings> {
 public:
  REFLECT(LevelSettings, groundMinResultVelocityDuvivuMode, groundMaxResultVelocityDuvivuMode)
  static Vec2 GroundMinResultVelocity() { return Instance().groundMinResultVelocityDuvivuMode; }
  static Vec2 GroundMaxResultVelocity() { return Instance().groundMaxResultVelocityDuvivuMode; }

 private:
  Vec2 groundMinResultVelocityDuvivuMode{300, 300}, groundMaxResultVelocityDuvivuMode{9000, 3000};
};
