/*
 * Turns a press of the pointer with id 0 into an interaction with the billboard under it, provided
 * that the ad service is ready and the world is not covered.
 */
#include "ui/posters/gadsme_custom_interaction.h"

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
  // Both tests come before the hit search, so a press on something that covers the world does not
  // reach the billboard behind it.
  if (!gadsmeService_->IsReady() || GadsmePlacementExtensions::IsWorldCovered()) return;
  if (auto* placement = GadsmePlacementExtensions::FindHitPlacement(position)) placement->Interact();
}
