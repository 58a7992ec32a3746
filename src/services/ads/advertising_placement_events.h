#pragma once
#include "engine/scene/event.h"

// What happened to the ad on a billboard of the road.
struct GadsmePlacementAdInfo {
  std::string PlacementName, PlacementId, Format, LineItemType;
  bool Result = true;  // false: it could not be loaded
};
struct GadsmePlacementAdImpressionInfo {
  struct Impression {
    std::string countryCode, currency, lineItemType, adFormat;
    double netRevenue = 0;
  };
  std::string PlacementName, PlacementId, Format;
  Impression ImpressionData;
};

// Where billboards tell of it, whoever serves them.
struct AdvertisingPlacementEvents {
  static inline Event<const GadsmePlacementAdInfo&> ContentLoadedEvent, ContentFailedEvent, ContentVisibleEvent,
      ContentViewableEvent, ContentClickedEvent;
  static inline Event<const GadsmePlacementAdImpressionInfo&> ImpressionEvent;
};
