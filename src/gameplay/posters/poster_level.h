#pragma once
#include "economy/record/statistics_manager.h"

// Each kind of poster has a remote level: 0 switches it off, 3 shows it once two matches are finished.
inline bool IsPosterLevelReached(int level) {
  return level >= 1 && StatisticsManager::Instance()->MatchesFinished >= level - 1;
}
