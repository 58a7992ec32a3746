#pragma once
#include "core/types/background_type.h"
#include "core/types/tutorial_type.h"

// How much wider or narrower the gaps between obstacles are in a location.
struct BackgroundOffsetMultiplierSetting {
  BackgroundType backgroundType = BackgroundType::StartLocation;
  float offsetMultiplier = 1;
  REFLECT(BackgroundOffsetMultiplierSetting, backgroundType, offsetMultiplier)
};
inline float OffsetMultiplierOf(const std::vector<BackgroundOffsetMultiplierSetting>& settings, BackgroundType type) {
  const auto found = std::ranges::find(settings, type, &BackgroundOffsetMultiplierSetting::backgroundType);
  return found == settings.end() ? 1 : found->offsetMultiplier;
}

// The road draws from two lists; the chance of the good one falls with the distance.
ENUM(RoadList, None = 0, Good = 1, Bad = 2)

// When and where the road offers an obstacle, and what the player is told of it. Written in its template.
struct RoadPlace {
  RoadList list = RoadList::None;  // None: it is never drawn, only placed on purpose
  float weight = 1;                // among its list
  int fromMatch = 0;
  float fromDistance = 0;
  BackgroundType places = BackgroundType::SnowArcticLocation | BackgroundType::IceArcticLocation |
                          BackgroundType::TundraLocation | BackgroundType::MarioLocation |
                          BackgroundType::ColonyLocation;
  float gap = 0;  // the least way between two of a kind
  TutorialType lesson = TutorialType::None;
  bool isTaughtAlone = false;  // at the first chance to dive at one; the others are part of the dive's own lesson
  REFLECT(RoadPlace, list, (weight, .min = 0), fromMatch, fromDistance, places, (gap, .min = 0), lesson, isTaughtAlone)
};
