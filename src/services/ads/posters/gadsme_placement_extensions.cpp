/*
 * Judges what hangs on a billboard, whether the world is hidden, and which billboard a tap hits.
 * It keeps no state: the placement, the GUI managers and the cameras are asked afresh on each
 * call. IsAdLoaded builds on IsSizeOf, so a texture of the wrong shape counts as no ad.
 */
#include "services/ads/posters/gadsme_placement_extensions.h"

#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/util/numbers.h"
#include "engine/render/camera.h"
#include "services/ads/advertising_editor_canvas.h"
#include "services/ads/posters/gadsme_placement.h"

bool GadsmePlacementExtensions::IsSizeOf(const AdFormat& format, Vec2 size) {
  if (format.kind == AdFormat::Kind::Banner) return IsNear(size.x, format.width) && IsNear(size.y, format.height);
  // The height is tested first, so an empty size is refused before the division. A video's picture
  // of 1920x1080 fits 1280x720, as both ratios are about 1.78.
  return size.y > 0 && IsNear(size.x / size.y, format.Ratio());
}
bool GadsmePlacementExtensions::IsAdLoaded(const GadsmePlacement& placement) {
  const Texture* texture = placement.GetTexture();
  return texture && texture != placement.FallbackTexture() && placement.IsSwitchedOn() &&
         IsSizeOf(placement.Format(), texture->Size());
}

bool GadsmePlacementExtensions::IsWorldCovered() {
  const auto popups = GUIPopupManager::InstanceIfExist();
  const auto screens = GUIScreenManager::InstanceIfExist();
  const auto screen = screens ? screens->LastActiveScreenType() : GUIScreenType::None;
  constexpr std::array kCovering = {GUIScreenType::Roulette, GUIScreenType::DailyGift, GUIScreenType::BoostersMenu,
                                    GUIScreenType::Exchanger, GUIScreenType::ExchangeTutorialScreen};
  return AdvertisingEditorCanvas::IsScreenCovered() || (popups && popups->IsAnyPopupActive()) ||
         std::ranges::find(kCovering, screen) != kCovering.end();
}

GadsmePlacement* GadsmePlacementExtensions::FindHitPlacement(Vec2 screenPoint) {
  // Where billboards overlap, the first in the order of All() gets the tap.
  for (GadsmePlacement* placement : GadsmePlacement::All())
    if (const Camera* camera = placement->TargetCamera();
        camera && placement->IsClickable() && placement->Bounds().Contains(camera->ScreenToWorld(screenPoint)))
      return placement;
  return nullptr;
}
