/*
 * Keeps the state, progress and reward of a mission, reading each from the preferences on first
 * use and working on the copy in memory after that. Progress is a share from 0 to 1 of the needed
 * value, and a share close enough to 1 turns an InProgress mission into a Reached one. State
 * changes are stored at once, while the shares wait for SaveProgress. A mission runs from
 * MarkActive through Reached to Claim, and listeners hear of each change.
 */
#include "meta/missions/mission.h"

#include "core/util/common_utility.h"
#include "core/util/localization_manager.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "meta/missions/missions_manager.h"
#include "meta/rewards/zbd_service.h"

template struct Registered<MissionBase>;
template struct Registered<MissionQuantitative>;

namespace {
constexpr auto kCategory = "gameplay_reward";
constexpr float kRewardStep = 100;
}  // namespace

void MissionBase::Construct(Services& services) {
  zbdService_ = services.Find<IZbdService>();
  zbdSettings_ = services.Find<ZbdSettings>();
}

std::string MissionBase::MissionName() const { return LocalizationManager::GetTextByKey(missionNameKey); }
std::string MissionBase::MissionDescription() const {
  return LocalizationManager::GetTextWithNumber(missionDescriptionKey, static_cast<int>(NeededValue()));
}
std::string MissionBase::CurrentProgressText() const { return fmt::format("{}", Progress()); }
// For Marathon and "progress_value" this gives "mission_progress_value_Marathon". Two missions of
// one type would share their stored values, and a renamed type would no longer find its own.
std::string MissionBase::Key(std::string_view what) const {
  return fmt::format("mission_{}_{}", what, NameOf(missionType));
}

// ---- progress ----
float MissionBase::Progress() const {
  if (!progress_) progress_ = CustomPrefs::GetFloat(Key("progress_value"));
  return *progress_;
}
float MissionBase::MaxProgress() const {
  if (!maxProgress_) maxProgress_ = CustomPrefs::GetFloat(Key("progress_max_value"));
  return *maxProgress_;
}
void MissionBase::SetProgress(float value) {
  if (MissionProgressState() != MissionProgressType::InProgress) return;
  progress_ = Clamp01(value);
  maxProgress_ = std::max(MaxProgress(), *progress_);
  // Adding 1/15 fifteen times may end just below 1, so a share within half a unit of 1 counts as
  // full. With 15 needed the margin is 0.033: 14 of 15 is 0.067 short and isn't enough.
  const float halfUnit = 0.5f / NeededValue();
  if (std::abs(*progress_ - 1) <= halfUnit) SetMissionProgressState(MissionProgressType::Reached);
}
void MissionBase::SaveProgress() const {
  CustomPrefs::SetFloat(Key("progress_value"), Progress());
  CustomPrefs::SetFloat(Key("progress_max_value"), MaxProgress());
}

MissionProgressType MissionBase::MissionProgressState() const {
  // None means "not read yet" here; a mission without a stored state is Inactive.
  if (state_ == MissionProgressType::None)
    state_ = static_cast<MissionProgressType>(
        CustomPrefs::GetInt(Key("progress_state"), static_cast<int>(MissionProgressType::Inactive)));
  return state_;
}
void MissionBase::SetMissionProgressState(MissionProgressType state) {
  if (std::exchange(state_, state) == state) return;
  OnMissionStateChanged.Raise(*this, state);
  CustomPrefs::SetInt(Key("progress_state"), static_cast<int>(state_));  // a handler may have changed it again
}

void MissionBase::MarkActive() {
  SetMissionProgressState(MissionProgressType::InProgress);
  rewardValue_ = CalculateReward();
  CustomPrefs::SetFloat(Key("reward_value"), *rewardValue_);
  Restart();
}
void MissionBase::MarkInactive() {
  Restart();
  SetMissionProgressState(MissionProgressType::Inactive);
}
void MissionBase::Restart() {
  // Set directly: SetProgress would ignore a mission that isn't in progress, and its max would
  // keep the old best.
  progress_ = maxProgress_ = 0;
  SaveProgress();
}

// ---- reward ----
float MissionBase::CalculateReward() const {
  float reward = 0;
  if (missionRewardType == MissionRewardType::Gem)
    reward = rewardValue;
  else if (missionRewardType == MissionRewardType::Coin)
    reward = MissionsManager::Instance()->Generator().GetCoinRewardMultiplierByDifficulty(missionDifficultyType) *
             UpgradeManager::Instance()->AverageUpgradesPrice();
  else
    LogError("Bad mission reward type: {}", NameOf(missionRewardType));
  return CommonUtility::RoundToValue(reward, kRewardStep);
}
float MissionBase::RewardValue() const {
  // -1 stands for "nothing stored". The reward is then calculated from current prices and kept in
  // memory, but not stored.
  if (!rewardValue_) rewardValue_ = CustomPrefs::GetFloat(Key("reward_value"), -1);
  if (*rewardValue_ < 0) rewardValue_ = CalculateReward();
  return *rewardValue_;
}
int MissionBase::BitcoinReward() const {
  const int divider = MissionsManager::Instance()->MissionRewardDivider();
  // A divider below 1 is replaced by 2. In the default rounding mode halves go to the even
  // neighbour: 500 / 200 = 2.5 gives 2, and 300 / 200 = 1.5 gives 2 as well.
  return static_cast<int>(std::nearbyint(RewardValue() / static_cast<float>(divider >= 1 ? divider : 2)));
}
void MissionBase::Claim() {
  if (!IsReached()) return;
  // Stored with the payment: whoever hears of that may write the preferences.
  CustomPrefs::SetInt(Key("progress_state"), static_cast<int>(MissionProgressType::Claimed));
  const auto record = StatisticsManager::Instance();
  if (missionRewardType == MissionRewardType::Gem)
    record->AddGems(RewardValue(), fmt::format("mission_{}_reward", NameOf(missionType)), kCategory);
  else if (missionRewardType == MissionRewardType::Coin)
    record->AddCoins(RewardValue(), Key("progress_state"), kCategory);
  else
    LogError("Undefined reward type");
  if (zbdSettings_ && zbdSettings_->IsZbdEnabled && zbdService_ && zbdService_->IsInitialized()) {
    CustomPrefs::Save();  // a game that is killed now mustn't be paid again after its next start
    Detach(zbdService_->SendRewardAsync(BitcoinReward()));
  }
  // The state in memory stays Reached until here, so listeners hear of the claim after the coins
  // or gems were added. From now on IsReached stops a second claim.
  SetMissionProgressState(MissionProgressType::Claimed);
}

// ---- what is counted ----
namespace {
// By how far the player has come; nothing for kinds that need a fixed value.
std::optional<float> CalculateNeededValue(MissionType type) {
  const float level = UpgradeManager::Instance()->AverageUpgradesLevel();
  // The second argument of max is a floor for new players. A best distance of 3,000 asks for
  // 15,000, one of 1,000 for 10,000 instead of 5,000; at level 20 a hunt asks for 15 instead of
  // 10.
  switch (type) {
    case MissionType::Marathon:
      return std::max(CommonUtility::RoundToValue(StatisticsManager::Instance()->MaxDistance * 5, 1000.f), 10'000.f);
    case MissionType::SealHunt:
    case MissionType::WalrusesHunt:
      return std::max(level / 2, 15.f);
    case MissionType::BouncyPengui:
      return std::max(level, 50.f);
    case MissionType::IBelieveICanFly:
      return std::max(level / 2, 5.f);
    case MissionType::Combinator:
      return std::max(level / 2, 10.f);
    default:
      return {};
  }
}
}  // namespace

float MissionQuantitative::NeededValue() const {
  if (neededValue_) return *neededValue_;
  // Kept after the first use: the values it comes from can grow during play, and a moving target
  // would change what the shares counted so far stand for.
  neededValue_ = neededValueType == MissionValueType::FixedValue ? neededFixedValue : CalculateNeededValue(Type());
  if (neededValue_) return *neededValue_;
  LogError("Missing needed value logic calculating for type: {}", NameOf(Type()));
  return -1;
}
std::string MissionQuantitative::CurrentProgressText() const {
  // The best share is shown, so a one-match mission that was set back to 0 still shows what it
  // had: 0.5 of 50 reads 25/50.
  return fmt::format("{}/{}", LocalizationManager::FormatNumber(std::trunc(MaxProgress() * NeededValue())),
                     LocalizationManager::FormatNumber(std::trunc(NeededValue())));
}
