#include "services/ads/posters/gadsme_placement_extensions.h"

#include "engine/render/camera.h"
#include "services/ads/posters/gadsme_placement.h"

namespace {
bool IsAbout(float a, float b) {
  return std::abs(a - b) <
         std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}
}  // namespace

bool GadsmePlacementExtensions::IsSizeOf(const AdFormat& format, Vec2 size) {
  if (format.kind == AdFormat::Kind::Banner) return IsAbout(size.x, format.width) && IsAbout(size.y, format.height);
  return size.y > 0 && IsAbout(size.x / size.y, format.Ratio());
}
bool GadsmePlacementExtensions::IsAdLoaded(const GadsmePlacement& placement) {
  const Texture* texture = placement.GetTexture();
  return texture && texture != placement.FallbackTexture() && placement.IsSwitchedOn() &&
         IsSizeOf(placement.Format(), texture->Size());
}

GadsmePlacement* GadsmePlacementExtensions::FindHitPlacement(Vec2 screenPoint) {
  for (GadsmePlacement* placement : GadsmePlacement::All())
    if (const Camera* camera = placement->TargetCamera();
        camera && placement->IsClickable() && placement->Bounds().Contains(camera->ScreenToWorld(screenPoint)))
      return placement;
  return nullptr;
}
