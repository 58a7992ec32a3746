#pragma once
#include "core/util/date_time.h"
#include "meta/missions/mission.h"

// Draws the missions of a day, and remembers when it did.
class MissionGenerator {
 public:
  struct MissionWeightSettings {
    MissionDifficultyType difficultyType = MissionDifficultyType::None;
    float weight = 0, coinRewardMultiplier = 0;
    int maxMissionsCount = 0;  // in one day
    REFLECT(MissionWeightSettings, difficultyType, weight, coinRewardMultiplier, maxMissionsCount)
  };
  // The same, as it comes from outside.
  struct DifficultyMissionConfig {
    MissionDifficultyType DifficultyType = MissionDifficultyType::None;
    float MultiplierReward = 0, Weight = 0;
    int MaxMissions = 0;
    REFLECT(DifficultyMissionConfig, DifficultyType, (MultiplierReward, .min = 0), (Weight, .min = 0), MaxMissions)
  };
  REFLECT(MissionGenerator, missionWeightSettingsList)

  using Missions = std::vector<Ref<MissionBase>>;
  void Override(const std::vector<DifficultyMissionConfig>& configs);  // of the difficulties that there are
  // None of the previous ones. Fewer than `count` when there aren't enough.
  Missions GenerateMissions(const Missions& allMissions, const Missions& prevMissions, int count);

  DateTime MissionsGenerationLastDate() const;
  DateTime MissionsGenerationNextDate() const;  // the midnight after it
  float GetCoinRewardMultiplierByDifficulty(MissionDifficultyType difficulty) const;

 private:
  const MissionWeightSettings* Find(MissionDifficultyType difficulty) const;
  float GetWeight(const MissionBase& mission) const;
  Missions::iterator Draw(Missions& pool) const;

  std::vector<MissionWeightSettings> missionWeightSettingsList;
  mutable std::optional<DateTime> lastDate_;
};
