#pragma once
#include "services/ads/posters/gadsme_sdk.h"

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

// Passes on what the library tells, with the game's names of the billboards.
struct GadsmeAdvertisingPlacementEvents {
  static void Initialize();  // once, before the first scene
};
