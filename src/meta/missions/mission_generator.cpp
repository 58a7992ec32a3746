/*
 * Draws a day's missions at random, weighted by difficulty, and stores the time of the draw. Each
 * draw takes a mission out of a shrinking pool, so none comes twice, and a difficulty leaves the
 * pool when its limit is reached. The same settings supply the multiplier for coin rewards, and
 * the stored time tells the caller when a new day has begun.
 */
#include "meta/missions/mission_generator.h"

#include <numeric>

#include "engine/math/random.h"

namespace {
constexpr auto kLastDate = "missions_generation_last_date";
}

void MissionGenerator::Override(const std::vector<DifficultyMissionConfig>& configs) {
  for (const auto& config : configs) {
    const auto own =
        std::ranges::find(missionWeightSettingsList, config.DifficultyType, &MissionWeightSettings::difficultyType);
    // The order follows the fields of MissionWeightSettings, where the weight precedes the
    // multiplier. Both are floats, so swapping them would still compile. Difficulties missing from
    // the list are skipped, not added.
    if (own != missionWeightSettingsList.end())
      *own = {config.DifficultyType, config.Weight, config.MultiplierReward, config.MaxMissions};
  }
}

MissionGenerator::Missions MissionGenerator::GenerateMissions(const Missions& allMissions, const Missions& prevMissions,
                                                              int count) {
  lastDate_ = DateTime::Now();
  CustomPrefs::SetDateTime(kLastDate, *lastDate_);
  Missions pool = allMissions, drawn;
  // Leaving out the previous set can make the new one short: of 8 missions with 5 in the last set,
  // 3 remain to draw, even for a count of 5.
  std::erase_if(pool,
                [&](const auto& mission) { return std::ranges::find(prevMissions, mission) != prevMissions.end(); });
  std::map<MissionDifficultyType, int> drawnOf;
  for (int i = 0; i < count && !pool.empty(); ++i) {
    const auto found = Draw(pool);
    if (found == pool.end()) continue;
    // Copied before the erase below, which invalidates the iterator.
    const auto difficulty = (*found)->DifficultyType();
    drawn.push_back(*found);
    pool.erase(found);
    const auto* settings = Find(difficulty);
    // With a limit of 2, the second draw of a difficulty removes its remaining missions from the
    // pool. A difficulty without settings has no limit.
    if (settings && ++drawnOf[difficulty] >= settings->maxMissionsCount)
      std::erase_if(pool, [&](const auto& mission) { return mission->DifficultyType() == difficulty; });
  }
  return drawn;
}
MissionGenerator::Missions::iterator MissionGenerator::Draw(Missions& pool) const {
  const float all = std::accumulate(pool.begin(), pool.end(), 0.f,
                                    [this](float sum, const auto& mission) { return sum + GetWeight(*mission); });
  const float threshold = all * static_cast<float>(Random::Unit());
  float sum = 0;
  // Picks the mission at which the running sum of weights reaches the threshold. Weights 1, 2, 1
  // add up to 4; a random 0.5 makes the threshold 2, the sums run 1, 3, and the second mission is
  // drawn.
  return std::ranges::find_if(pool, [&](const auto& mission) { return (sum += GetWeight(*mission)) >= threshold; });
}

// Drawn while the clock was ahead, the missions would stay until that date.
DateTime MissionGenerator::MissionsGenerationLastDate() const {
  const DateTime now = DateTime::Now();
  // Without a stored date the current time is used, so the day counts as already drawn for.
  if (!lastDate_) lastDate_ = CustomPrefs::GetDateTime(kLastDate, now);
  if (*lastDate_ > now) {
    lastDate_ = now;
    CustomPrefs::SetDateTime(kLastDate, now);
  }
  return *lastDate_;
}
DateTime MissionGenerator::MissionsGenerationNextDate() const {
  return MissionsGenerationLastDate().Date() + std::chrono::days(1);
}

const MissionGenerator::MissionWeightSettings* MissionGenerator::Find(MissionDifficultyType difficulty) const {
  const auto found = std::ranges::find(missionWeightSettingsList, difficulty, &MissionWeightSettings::difficultyType);
  return found == missionWeightSettingsList.end() ? nullptr : &*found;
}
float MissionGenerator::GetWeight(const MissionBase& mission) const {
  const auto* settings = Find(mission.DifficultyType());
  return settings ? settings->weight : -1;
}
float MissionGenerator::GetCoinRewardMultiplierByDifficulty(MissionDifficultyType difficulty) const {
  const auto* settings = Find(difficulty);
  return settings ? settings->coinRewardMultiplier : 0;
}
