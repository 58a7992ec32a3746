#include "services/ads/posters/gadsme_placement_provider.h"

#include "engine/time/waits.h"
#include "services/ads/posters/advertising_placement_events.h"
#include "services/ads/posters/gadsme_placement_extensions.h"

template struct Registered<GadsmePlacementProvider>;

void GadsmePlacementProvider::OnCreate() {
  interactableDefault_ = placement->IsClickable();
  GadsmeAdvertisingPlacementEvents::UpdateProvider(*this);
  Listen(placement->ContentLoaded, &GadsmePlacementProvider::PlacementChanged);
  Listen(placement->EnableChanged, [this] { PlacementChanged(); });
  Listen(placement->RenderChanged, [this] { PlacementChanged(); });
  Listen(placement->Interacted, &GadsmePlacementProvider::PlacementChanged);
  Listen(placement->ContentFailed, [this] {
    PlacementChanged();
    if (!IsReady()) ReadyChanged.Raise(false);  // who waits for it waits in vain
  });
}
void GadsmePlacementProvider::OnDestroy() { GadsmeAdvertisingPlacementEvents::UnregisterProvider(*this); }

bool GadsmePlacementProvider::CheckReady() {
  SetReady(placement && GadsmePlacementExtensions::IsAdLoaded(*placement));
  return IsReady();
}
void GadsmePlacementProvider::PlacementChanged() { Start(TryChangeState()); }
Task<> GadsmePlacementProvider::TryChangeState() {
  GadsmeAdvertisingPlacementEvents::UpdateProvider(*this);  // the latest of its format
  co_await NextFrame();
  CheckReady();
}
