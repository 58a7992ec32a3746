/*
 * Decides which missions are today's, passes game events on to them as progress, and pays the
 * bonus once the whole set is claimed. The set is made on demand: it is restored from the
 * preferences if it was drawn today, otherwise drawn anew and stored. Progress gathers in the
 * missions and is written when a match stops, restarts or unloads, or when the game goes to the
 * background. The manager subscribes to the state changes of the current missions and passes them
 * on as events of its own.
 */
#include "meta/missions/missions_manager.h"

#include "core/game_events.h"
#include "core/util/common_utility.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/reflect/outside_text.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<MissionsManager>;

namespace {
// Holds the numbers of the MissionType values, so changing a number in that enum would make a
// stored set point to other missions.
constexpr auto kActiveMissions = "active_missions_list";
constexpr auto kIsNotificationNeeded = "is_mission_notification_needed";

struct DailyMissionsConfig {
  int MaxActiveMissionsCount = 0;
  float MissionsBonusRewardMultiplier = 0;
  std::vector<MissionGenerator::DifficultyMissionConfig> DifficultySettings;
  REFLECT(DailyMissionsConfig, (MaxActiveMissionsCount, .min = 0), (MissionsBonusRewardMultiplier, .min = 0),
          DifficultySettings)
};
}  // namespace

void MissionsManager::Construct(Services& services) { remoteConfigService_ = services.Find<RemoteConfigService>(); }
void MissionsManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  // Has to precede the reading below, since MissionsParametersJson is one of the fields bound to
  // the remote config.
  if (remoteConfigService_) remoteConfigService_->Bind(*this);
  DailyMissionsConfig config;
  // The text is read into a separate config, so after a failed read the manager keeps the values
  // it had.
  if (!ReadOutsideText("DailyMissionsConfig", MissionsParametersJson, config)) return;
  maxActiveMissions = config.MaxActiveMissionsCount;
  missionsBonusRewardMultiplier = config.MissionsBonusRewardMultiplier;
  missionGenerator.Override(config.DifficultySettings);
}
void MissionsManager::OnEnable() {
  Listen(GameEvents::OnGameStart, [this] {
    // The set must exist before the one-match missions in it are set back. Setting back lowers the
    // current share only: the best one stays, and missions already Reached or Claimed ignore it.
    CheckActiveMissions();
    for (const auto& mission : currentMissions_)
      if (mission->IsOneMatchMission()) mission->SetRawProgress(0);
  });
  Listen(GameEvents::OnGameStop, &MissionsManager::SaveProgress);
  Listen(GameEvents::OnGameRestart, &MissionsManager::SaveProgress);
  Listen(GameEvents::OnGameUnload, &MissionsManager::SaveProgress);
  Listen(GameEvents::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan) {
    if (isEnteredBackground) SaveProgress();
  });
  Listen(LevelEvents::OnLevelStateChanged, [this](LevelState state, Vec2) { levelState_ = state; });
  Listen(StatisticsManager::OnMatchesCountChanged, [this] { AddMissionProgress(MissionType::LuckyNumberPenguin, 1); });
}
void MissionsManager::SaveProgress() {
  for (const auto& mission : currentMissions_) mission->SaveProgress();
}

// ---- today's set ----
bool MissionsManager::IsMissionsStarted() const {
  return maxActiveMissions > 0 && !allMissions.empty() &&
         StatisticsManager::Instance()->MatchesFinished >= minMatchesForDailyMissions;
}
bool MissionsManager::IsFromLastMissionGenerationDayPassed() const {
  // Compares calendar days, not elapsed hours: for a set drawn at 23:50 the day has passed at
  // 00:10.
  return DateTime::Now().Date() > missionGenerator.MissionsGenerationLastDate().Date();
}
void MissionsManager::CheckActiveMissions() {
  // A set in memory is kept even past midnight. It is replaced by Tick once its bonus was claimed,
  // or after the next start, when the stored set turns out to be from an earlier day.
  if (!currentMissions_.empty() || !IsMissionsStarted()) return;
  if (auto stored = StoredMissions(); !stored.empty() && !IsFromLastMissionGenerationDayPassed())
    Follow(std::move(stored));
  else
    GenerateNewMissions();
}
MissionsManager::Missions MissionsManager::StoredMissions() const {
  Missions missions;
  // Types that allMissions no longer has are dropped, so the result can be shorter than the stored
  // list.
  for (const int type : CustomPrefs::GetObjectValue<std::vector<int>>(kActiveMissions))
    if (auto* mission = GetMissionByType(static_cast<MissionType>(type))) missions.emplace_back(mission);
  return missions;
}
void MissionsManager::GenerateNewMissions() {
  // Follow only adds subscriptions, so those to the old set must go first; otherwise they would
  // pile up with each new set.
  following_.clear();
  for (const auto& mission : currentMissions_) mission->MarkInactive();
  SetNewMissionsNotificationNeeded(true);
  IsBonusRewardWasClaimed = false;
  // StoredMissions still gives the previous set here, because the list is overwritten below. That
  // is what keeps those missions out of the new draw.
  Follow(missionGenerator.GenerateMissions(allMissions, StoredMissions(), maxActiveMissions));
  std::vector<int> types;
  for (const auto& mission : currentMissions_) types.push_back(static_cast<int>(mission->Type()));
  CustomPrefs::SetObjectValue(kActiveMissions, types);
  // Fixed for the life of the set, so upgrades bought later don't change it. A multiplier of 1.5
  // and an average price of 2,000 give 3,000.
  CurrentMainRewardValue = static_cast<int>(CommonUtility::RoundToValue(
      missionsBonusRewardMultiplier * UpgradeManager::Instance()->AverageUpgradesPrice(), 100.f));
  for (const auto& mission : currentMissions_) mission->MarkActive();
  // Raised last, when the set is stored and its missions are in progress with their rewards
  // calculated.
  OnMissionsGenerated.Raise();
}
void MissionsManager::Follow(Missions missions) {
  currentMissions_ = std::move(missions);
  for (const auto& mission : currentMissions_)
    following_.push_back(mission->OnMissionStateChanged.Subscribe(
        [this](MissionBase& changed, MissionProgressType state) { Mission_OnStateChanged(changed, state); }));
}
void MissionsManager::Mission_OnStateChanged(MissionBase& mission, MissionProgressType state) {
  const auto tell = [&](const Event<const MissionBase&>& event, const char* action) {
    // Without a handler for the specific event, OnDailyAction isn't raised either.
    if (!event.HasHandlers()) return;
    event.Raise(mission);
    GameEvents::OnDailyAction.Raise(mission, action);
  };
  if (state == MissionProgressType::Claimed) tell(OnMissionClaimed, "claimed");
  if (state != MissionProgressType::Reached) return;
  LogInfo("[Zbd] Mission Reached {}", NameOf(mission.Type()));
  // A mission can also be reached outside a flight, for instance by the count of matches. Its
  // state changes all the same, but OnMissionReached stays silent.
  if (levelState_ == LevelState::Flying) tell(OnMissionReached, "reached");
}

const MissionsManager::Missions& MissionsManager::CurrentMissions() {
  CheckActiveMissions();
  return currentMissions_;
}
int MissionsManager::MissionsCountWithProgress(MissionProgressType state) {
  return static_cast<int>(std::ranges::count(CurrentMissions(), state, &MissionBase::MissionProgressState));
}
MissionBase* MissionsManager::GetActiveMission(MissionType type) {
  // CurrentMissions returns a reference to currentMissions_, so the iterator can be compared with
  // the end of that vector. The call may also create the set first.
  const auto found = std::ranges::find(CurrentMissions(), type, &MissionBase::Type);
  return found == currentMissions_.end() ? nullptr : found->Get();
}
MissionBase* MissionsManager::GetMissionByType(MissionType type) const {
  const auto found = std::ranges::find(allMissions, type, &MissionBase::Type);
  return found == allMissions.end() ? nullptr : found->Get();
}

// ---- progress. Each step of a flight comes here ----
void MissionsManager::AddMissionProgress(MissionType type, float incrementProgress) {
  // Searches currentMissions_ directly, so a step of a flight never starts a draw. Types that
  // aren't in today's set are ignored.
  const auto found = std::ranges::find(currentMissions_, type, &MissionBase::Type);
  if (found == currentMissions_.end()) return;
  // Adding exists only in MissionQuantitative, hence the cast; setting is virtual and does nothing
  // in the base class.
  if (auto* mission = dynamic_cast<MissionQuantitative*>(found->Get())) mission->AddRawProgress(incrementProgress);
}
void MissionsManager::SetMissionProgress(MissionType type, int progress) {
  const auto found = std::ranges::find(currentMissions_, type, &MissionBase::Type);
  if (found != currentMissions_.end()) (*found)->SetRawProgress(static_cast<float>(progress));
}
void MissionsManager::CheckMissionsCollide(CollidableType type) {
  switch (type) {
    case CollidableType::IceHill:
      return AddMissionProgress(MissionType::Snowmania, 1);
    case CollidableType::Seal:
    case CollidableType::SealMoron:
      return AddMissionProgress(MissionType::SealHunt, 1);
    case CollidableType::WalrusFrida:
    case CollidableType::WalrusCarl:
    case CollidableType::WalrusCrazy:
      return AddMissionProgress(MissionType::WalrusesHunt, 1);
    case CollidableType::DeathCharacter:
      // One hit counts for two missions, if both are in today's set.
      AddMissionProgress(MissionType::BouncyPengui, 1);
      return AddMissionProgress(MissionType::PenguinHunt, 1);
    default:
      return;
  }
}
void MissionsManager::DebugMissionReached() {
  // Divided by the needed value this is still far above 1, and SetProgress clamps it to a full
  // share.
  for (const auto& mission : currentMissions_) mission->SetRawProgress(std::numeric_limits<float>::max());
}

// ---- the bonus ----
bool MissionsManager::IsEveryMissionClaimed() {
  const auto& missions = CurrentMissions();
  // all_of is true for an empty range, so without the first test a player with no missions would
  // get the bonus.
  return !missions.empty() &&
         std::ranges::all_of(
             missions, [](MissionProgressType state) { return state == MissionProgressType::Claimed; },
             &MissionBase::MissionProgressState);
}
void MissionsManager::ClaimBonusReward() {
  if (IsBonusRewardWasClaimed || !IsEveryMissionClaimed()) return;
  // Set before the payment, so that a second call made while it is being paid returns at once.
  IsBonusRewardWasClaimed = true;
  const auto amount = static_cast<float>(CurrentMainRewardValue.Get());
  const auto record = StatisticsManager::Instance();
  if (CurrentMainRewardType == MissionRewardType::Gem)
    record->AddGems(amount, CurrentMainRewardValue.Key(), "gameplay_reward");
  else
    record->AddCoins(amount, CurrentMainRewardValue.Key(), "gameplay_reward");
}

// ---- time ----
void MissionsManager::Tick(float) {
  timer_ += Clock::Main().UnscaledStep();
  // timer_ starts at the interval, so the first Tick passes at once. What goes beyond the interval
  // is dropped: steps of 0.4 pass at 1.2 and start again from 0.
  if (timer_ < TimerMinInterval) return;
  timer_ = 0;
  currentTimerTime_ = DateTime::Now();
  if (IsBonusRewardWasClaimed && IsFromLastMissionGenerationDayPassed() && IsEveryMissionClaimed())
    GenerateNewMissions();
}
DateTime MissionsManager::NextMissionNotificationTime() const {
  // The remainder keeps the offset within one day: 1500 minutes become 60, which is 01:00
  // tomorrow.
  const auto time = std::chrono::minutes(missionNotificationDeltaMinutes) % std::chrono::days(1);
  return DateTime::Now().Date() + std::chrono::days(1) + time;
}

bool MissionsManager::IsNewMissionsNotificationNeeded() const { return CustomPrefs::GetBool(kIsNotificationNeeded); }
void MissionsManager::SetNewMissionsNotificationNeeded(bool isNeeded) {
  CustomPrefs::SetBool(kIsNotificationNeeded, isNeeded, true);
}
