#pragma once
#include "engine/math/vec2.h"

struct AdFormat;
class GadsmePlacement;

namespace GadsmePlacementExtensions {
// Whether a picture of that size fits: a banner's exactly, a video's by its proportions.
bool IsSizeOf(const AdFormat& format, Vec2 size);
// Whether something other than its fallback hangs there and can be seen.
bool IsAdLoaded(const GadsmePlacement& placement);

// Whether something lies before the world: nobody sees its billboards then, and no tap is meant for them.
bool IsWorldCovered();

// The billboard that takes taps at that pixel of the window, or null.
GadsmePlacement* FindHitPlacement(Vec2 screenPoint);
inline bool IsPlacementHit(Vec2 screenPoint) { return FindHitPlacement(screenPoint) != nullptr; }
}  // namespace GadsmePlacementExtensions
