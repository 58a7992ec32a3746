#include "ui/posters/gadsme_custom_interaction.h"

#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "services/ads/posters/gadsme_placement.h"
#include "services/ads/posters/gadsme_placement_extensions.h"
#include "services/ads/posters/gadsme_service.h"

template struct Registered<GadsmeCustomInteraction>;

void GadsmeCustomInteraction::Construct(Services& services) { gadsmeService_ = &services.Get<IGadsmeService>(); }
void GadsmeCustomInteraction::OnEnable() {
  Listen(Input::pointer, [this](const PointerEvent& event) {
    if (event.phase == PointerPhase::Down && event.id == 0) PointerDown(event.position);
  });
}
void GadsmeCustomInteraction::PointerDown(Vec2 position) const {
  if (!gadsmeService_->IsReady()) return;
  const auto popups = GUIPopupManager::InstanceIfExist();
  const auto screens = GUIScreenManager::InstanceIfExist();
  const auto screen = screens ? screens->LastActiveScreenType() : GUIScreenType::None;
  constexpr std::array kCovering = {GUIScreenType::Roulette, GUIScreenType::DailyGift, GUIScreenType::BoostersMenu,
                                    GUIScreenType::Exchanger, GUIScreenType::ExchangeTutorialScreen};
  if ((popups && popups->IsAnyPopupActive()) || std::ranges::find(kCovering, screen) != kCovering.end()) return;
  if (auto* placement = GadsmePlacementExtensions::FindHitPlacement(position)) placement->Interact();
}
