#pragma once
#include "core/singletons/singleton_component.h"
#include "core/types/collidable_types.h"
#include "core/types/level_types.h"
#include "meta/missions/mission_generator.h"

class RemoteConfigService;

// The daily missions: which are today's, what moves them on, and the bonus for claiming them all. There are
// none before the player has finished a few matches.
class MissionsManager : public SingletonComponent<MissionsManager> {
 public:
  REFLECT(MissionsManager, allMissions, minMatchesForDailyMissions, missionsBonusRewardMultiplier,
          missionNotificationDeltaMinutes, maxActiveMissions, missionGenerator,
          (MissionsParametersJson, .remote = "DailyMissionsConfig"),
          (missionRewardDivider, .remote = "ZbdMissionRewardDivider"))
  using Missions = MissionGenerator::Missions;
  static inline Event<const MissionBase&> OnMissionReached;  // in a flight
  static inline Event<const MissionBase&> OnMissionClaimed;
  static inline Event<> OnMissionsGenerated;

  const Missions& CurrentMissions();
  int MissionsCountWithProgress(MissionProgressType state);
  MissionBase* GetActiveMission(MissionType type);
  MissionBase* GetMissionByType(MissionType type) const;
  bool IsMissionsStarted() const;
  const MissionGenerator& Generator() const { return missionGenerator; }
  int MissionRewardDivider() const { return missionRewardDivider; }
  DateTime CurrentTimerTime() const { return currentTimerTime_; }  // by the second
  DateTime NextMissionNotificationTime() const;                    // tomorrow

  void AddMissionProgress(MissionType type, float incrementProgress);
  void SetMissionProgress(MissionType type, int progress);
  void CheckMissionsCollide(CollidableType type);

  // The bonus for the whole set.
  Stored<int> CurrentMainRewardValue{"mission_main_reward_value"};
  Stored<MissionRewardType> CurrentMainRewardType{"mission_main_reward_type", MissionRewardType::Coin};
  Stored<bool> IsBonusRewardWasClaimed{"is_bonus_reward_claimed_today"};
  void ClaimBonusReward();

  bool IsNewMissionsNotificationNeeded() const;  // there are some that the player hasn't seen
  void SetNewMissionsNotificationNeeded(bool isNeeded);

  void GenerateNewMissions();
  void DebugMissionReached();  // all that are in progress

  void Construct(Services& services) override;
  void OnEnable() override;
  void OnStart() override { CheckActiveMissions(); }
  void Tick(float dt) override;

 protected:
  void RegisterInstance() override;

 private:
  static constexpr float TimerMinInterval = 1;
  bool IsFromLastMissionGenerationDayPassed() const;
  bool IsEveryMissionClaimed();
  void CheckActiveMissions();
  Missions StoredMissions() const;
  void Follow(Missions missions);
  void Mission_OnStateChanged(MissionBase& mission, MissionProgressType state);
  void SaveProgress();

  Missions allMissions;  // one of each kind
  int minMatchesForDailyMissions = 3;
  float missionsBonusRewardMultiplier = 1;  // of what an upgrade costs
  int missionNotificationDeltaMinutes = 0;  // after midnight
  int maxActiveMissions = 5;                // in a day
  MissionGenerator missionGenerator;
  std::string MissionsParametersJson;
  int missionRewardDivider = 0;

  Missions currentMissions_;
  std::vector<Subscription> following_;
  DateTime currentTimerTime_ = DateTime::Now();
  float timer_ = TimerMinInterval;
  LevelState levelState_ = LevelState::None;
  RemoteConfigService* remoteConfigService_ = nullptr;
};
