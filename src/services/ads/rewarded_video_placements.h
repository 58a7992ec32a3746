/*
 * Finds what a placement offers at a level: the main schedule runs once from level 1, then the
 * loop repeats. An unknown placement or a level below 1 throws.
 */
#pragma once
#include <map>
#include <stdexcept>

#include "services/ads/advertising_info.h"

// What a placement of rewarded videos offers to a player of some level.
namespace RewardedVideoPlacements {
inline RewardedVideoPlacementSettings GetSettings(const std::map<std::string, AbTestRvSettings>& schedules,
                                                  const std::string& placement, int level) {
  const auto found = schedules.find(placement);
  if (found == schedules.end()) throw std::invalid_argument("Placement " + placement + " is not valid");
  if (level <= 0) throw std::invalid_argument("Not valid level for " + placement);
  const auto& [main, loop, reward] = found->second;
  const auto index = static_cast<std::size_t>(level - 1);
  if (index < main.size()) return {main[index], reward};
  // With 5 main and 3 loop entries, level 10 has index 9 and takes loop[(9 - 5) % 3], which is
  // loop[1]. An empty loop is caught before the remainder.
  return {loop.empty() ? RewardedVideoShowingAdsState::None : loop[(index - main.size()) % loop.size()], reward};
}
}  // namespace RewardedVideoPlacements
