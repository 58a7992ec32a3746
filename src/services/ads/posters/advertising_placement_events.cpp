#include "services/ads/posters/advertising_placement_events.h"

#include "services/ads/posters/gadsme_placement_provider.h"

namespace {
std::map<std::string, GadsmePlacementProvider*, std::less<>> placements;  // by format
std::map<std::string, GadsmeSdk::Impression, std::less<>> impressions;    // the latest of each format
std::vector<Subscription> subscriptions;

std::optional<GadsmePlacementAdInfo> About(const GadsmeSdk::ContentInfo& content) {
  const auto found = placements.find(content.adFormat);
  if (found == placements.end()) return std::nullopt;
  const GadsmePlacement& placement = found->second->Placement();
  return GadsmePlacementAdInfo{found->second->PlacementName(), placement.PlacementId(), placement.Format().name,
                               content.lineItemType};
}
void SendImpression(const GadsmePlacementAdInfo& info) {
  if (const auto found = impressions.find(info.Format); found != impressions.end())
    AdvertisingPlacementEvents::ImpressionEvent.Raise(
        {info.PlacementName, info.PlacementId, info.Format, found->second});
}
}  // namespace

void GadsmeAdvertisingPlacementEvents::Initialize() {
  using Events = AdvertisingPlacementEvents;
  subscriptions.clear();
  const auto pass = [](auto& from, const auto& to, bool result = true) {
    subscriptions.push_back(from.Subscribe([&to, result](const GadsmeSdk::ContentInfo& content) {
      auto info = About(content);
      if (!info) return;
      info->Result = result;
      to.Raise(*info);
      if (&to == &Events::ContentViewableEvent) SendImpression(*info);
    }));
  };
  pass(GadsmeSdk::ContentLoaded, Events::ContentLoadedEvent);
  pass(GadsmeSdk::ContentFailed, Events::ContentFailedEvent, false);
  pass(GadsmeSdk::ContentVisible, Events::ContentVisibleEvent);
  pass(GadsmeSdk::ContentViewable, Events::ContentViewableEvent);
  pass(GadsmeSdk::ContentClicked, Events::ContentClickedEvent);
  subscriptions.push_back(GadsmeSdk::ImpressionReported.Subscribe(
      [](const std::string& format, const GadsmeSdk::Impression& impression) { impressions[format] = impression; }));
}
void GadsmeAdvertisingPlacementEvents::UpdateProvider(GadsmePlacementProvider& provider) {
  UnregisterProvider(provider);
  placements[provider.Placement().Format().name] = &provider;
}
void GadsmeAdvertisingPlacementEvents::UnregisterProvider(const GadsmePlacementProvider& provider) {
  std::erase_if(placements, [&](const auto& entry) { return entry.second == &provider; });
}
