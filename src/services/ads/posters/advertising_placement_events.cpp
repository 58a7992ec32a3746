/*
 * Translates the library's billboard events into the game's own, adding the name that the scene
 * gives the place. Initialize subscribes to the library; from then on each event is raised again
 * with the texts copied out of the placement.
 */
#include "services/ads/posters/advertising_placement_events.h"

#include "engine/scene/node.h"
#include "services/ads/posters/gadsme_placement_provider.h"

namespace {
std::string NameOfPlace(const GadsmePlacement& placement) {
  // A placement under no provider gets an empty name, and its events are still passed on.
  const auto* provider = placement.GetNode().GetInParents<GadsmePlacementProvider>();
  return provider ? provider->PlacementName() : "";
}
}  // namespace

void GadsmeAdvertisingPlacementEvents::Initialize() {
  using Events = AdvertisingPlacementEvents;
  static std::vector<Subscription> subscriptions;
  // The list is static, to keep the subscriptions after this call; a second call starts it anew.
  subscriptions.clear();
  const auto pass = [](auto& from, const auto& to, bool result = true) {
    // The target is captured by reference, which holds because the game's events are static.
    subscriptions.push_back(from.Subscribe([&to, result](const GadsmePlacement& placement, const std::string& deal) {
      to.Raise({NameOfPlace(placement), placement.PlacementId(), placement.Format().name, deal, result});
    }));
  };
  pass(GadsmeSdk::ContentLoaded, Events::ContentLoadedEvent);
  pass(GadsmeSdk::ContentFailed, Events::ContentFailedEvent, false);
  pass(GadsmeSdk::ContentVisible, Events::ContentVisibleEvent);
  pass(GadsmeSdk::ContentViewable, Events::ContentViewableEvent);
  pass(GadsmeSdk::ContentClicked, Events::ContentClickedEvent);
  subscriptions.push_back(GadsmeSdk::ImpressionReported.Subscribe(
      [](const GadsmePlacement& placement, const GadsmeSdk::Impression& impression) {
        Events::ImpressionEvent.Raise(
            {NameOfPlace(placement), placement.PlacementId(), placement.Format().name, impression});
      }));
}
