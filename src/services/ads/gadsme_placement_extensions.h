#pragma once
#include "engine/math/vec2.h"

namespace GadsmePlacementExtensions {
// Whether a pixel of the window shows a billboard that takes taps. There are none yet.
inline bool IsPlacementHit(Vec2 /*screenPoint*/) { return false; }
}  // namespace GadsmePlacementExtensions
