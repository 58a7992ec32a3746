#pragma once
#include "gameplay/level/locations/background_type.h"
#include "gameplay/tutorial_type.h"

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
