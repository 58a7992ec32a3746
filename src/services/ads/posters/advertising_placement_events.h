#pragma once
#include "services/ads/posters/gadsme_sdk.h"

class GadsmePlacementProvider;

// What happened to the ad on a billboard of the road.
struct GadsmePlacementAdInfo {
  std::string PlacementName, PlacementId, Format, LineItemType;
  bool Result = true;  // false: it could not be loaded
};
struct GadsmePlacementAdImpressionInfo {
  std::string PlacementName, PlacementId, Format;
  GadsmeSdk::Impression ImpressionData;
};

// Where billboards tell of it, whoever serves them.
struct AdvertisingPlacementEvents {
  static inline Event<const GadsmePlacementAdInfo&> ContentLoadedEvent, ContentFailedEvent, ContentVisibleEvent,
      ContentViewableEvent, ContentClickedEvent;
  static inline Event<const GadsmePlacementAdImpressionInfo&> ImpressionEvent;
};

// Translates what the library tells. It knows an ad only by its format: the billboard is the one of that format which
// stirred last.
class GadsmeAdvertisingPlacementEvents {
 public:
  static void Initialize();  // once, before the first scene
  static void UpdateProvider(GadsmePlacementProvider& provider);
  static void UnregisterProvider(const GadsmePlacementProvider& provider);
};
