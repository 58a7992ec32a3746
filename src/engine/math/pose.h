#pragma once
#include "engine/math/vec2.h"

// Where something stands: position, z for sorting only, one angle in degrees (counter-clockwise) and
// a scale. There is no shear: a child under a turned and unevenly scaled parent keeps its right
// angles. In exchange every world pose has an exact local one.
struct Pose {
  Vec2 position;
  float z = 0;
  float angle = 0;
  Vec2 scale{1, 1};

  Pose operator*(const Pose& child) const;  // the child's pose in the space of this one's parent
  Pose LocalOf(const Pose& world) const;    // the inverse: what times this pose gives `world`
  Vec2 ToWorld(Vec2 local) const { return position + (local * scale).Turned(angle); }
  Vec2 ToLocal(Vec2 world) const;
  bool operator==(const Pose&) const = default;
};
