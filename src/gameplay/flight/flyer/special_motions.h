#pragma once
#include <functional>

#include "core/types/collidable_types.h"
#include "gameplay/flight/flyer/flight_motion.h"

// What the flyer does in the hands of an obstacle. Each advances itself, without a world.

// A swim below the ice, from the entry hole to the exit.
struct Swim {
  float xVelocity = 0;
  Vec2 finishVelocity;
  float duration = 1;
  Curve curve;  // 0: at full depth, 1: at the surface
  float depth = 0;
  bool canScale = false;
  ScalingType scalingType = ScalingType::None;

  Vec2 Advance(Vec2 position, float deltaTime);  // where it is then
  float Part() const { return duration > 0 ? time / duration : 1; }
  bool IsOver() const { return time >= duration; }

  float time = 0;
};

// A roll down an ice hill as a snowball, after a fall onto its slope.
struct Roll {
  float xVelocity = 0;
  Vec2 finishVelocity;
  LayerMask raycastMask = kAllLayers;
  float fallingHeight = 0;
  float maxFallingVelocity = 0;
  bool isFallingImmediately = false;

  Vec2 Advance(float height, float deltaTime, float gravity);  // the way of this step
  bool HasLanded(float height) const { return height == fallingHeight; }

  float fallingVelocity = 0;
  bool isLandingTold = false;
};

// Thrown out of a tree, off legs or a nose.
struct DeathFall {
  Vec2 velocity;
  float gravity = 0;
  Vec2 Advance(float deltaTime);  // the way of this step
};

// Down a flag's pole, and off it: each part waits until its clip has come to it.
struct FlagDescent {
  CurvedWay way;
  std::function<void()> atEnd;  // it may begin the next part
  bool isAllowed = false;
};
