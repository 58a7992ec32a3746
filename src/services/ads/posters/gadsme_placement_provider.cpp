/*
 * Keeps a provider's readiness in step with its placement. Each event listened to starts a check
 * one frame later, and SetReady raises ReadyChanged if the answer differs from the last one.
 */
#include "services/ads/posters/gadsme_placement_provider.h"

#include "engine/time/waits.h"
#include "services/ads/posters/gadsme_placement_extensions.h"

template struct Registered<GadsmePlacementProvider>;

void GadsmePlacementProvider::OnCreate() {
  interactableDefault_ = placement->IsClickable();
  Listen(placement->ContentLoaded, &GadsmePlacementProvider::PlacementChanged);
  Listen(placement->EnableChanged, [this] { PlacementChanged(); });
  Listen(placement->RenderChanged, [this] { PlacementChanged(); });
  Listen(placement->Interacted, &GadsmePlacementProvider::PlacementChanged);
  Listen(placement->ContentFailed, [this] {
    PlacementChanged();
    // SetReady is silent when false stays false, so the failure is announced by hand; otherwise a
    // container would go on taking the billboard for loading.
    if (!IsReady()) ReadyChanged.Raise(false);  // who waits for it waits in vain
  });
}

bool GadsmePlacementProvider::CheckReady() {
  SetReady(placement && GadsmePlacementExtensions::IsAdLoaded(*placement));
  return IsReady();
}
void GadsmePlacementProvider::PlacementChanged() { Start(TryChangeState()); }
Task<> GadsmePlacementProvider::TryChangeState() {
  co_await NextFrame();
  CheckReady();
}
