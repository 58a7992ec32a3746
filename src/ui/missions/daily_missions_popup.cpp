/*
 * Shows the missions as sorted rows and, above their individual rewards, one bonus with three
 * stages: collecting, ready and claimed. InitializeItems rebuilds the rows and InitializeProgress
 * derives the stage from the manager's counts, then switches groups, chest and effects to match.
 * Both run when the popup is shown and when new missions are generated, but a claim renews only
 * the progress. Once the bonus is taken, Tick keeps a countdown to the next missions running.
 */
#include "ui/missions/daily_missions_popup.h"

#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/localization_manager.h"
#include "core/util/time_texts.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"
#include "meta/missions/missions_manager.h"

template struct Registered<DailyMissionsPopup>;

namespace {
// Smaller comes first: rewards ready to be claimed at the top, finished rows at the bottom.
int Priority(const Ref<MissionBase>& mission) {
  switch (mission->MissionProgressState()) {
    case MissionProgressType::Reached:
      return 0;
    case MissionProgressType::InProgress:
      return 1;
    case MissionProgressType::Claimed:
      return 2;
    default:
      return 3;
  }
}
void PlayOnce(const char* effect, Node& parent) { ParticleSystemManager::Instance()->PlaySystemOnce(effect, &parent); }
void Bounce(Tweener& tween) {
  // Jumps back to the start first; a tween already resting at its end would otherwise have no way
  // to go.
  tween.SetBeginStateImmediately();
  tween.SetEndState();
}
}  // namespace

void DailyMissionsPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(claimButton->clicked, &DailyMissionsPopup::OnClaimButtonClicked);
  Listen(MissionsManager::OnMissionClaimed, &DailyMissionsPopup::MissionsManager_OnMissionClaimed);
  // The missions can be replaced while the popup is open, so rows and bonus are both rebuilt.
  Listen(MissionsManager::OnMissionsGenerated, [this] {
    InitializeItems();
    InitializeProgress();
  });
}

void DailyMissionsPopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  InitializeItems();
  InitializeProgress();
  const auto missions = MissionsManager::Instance();
  if (!missions->IsNewMissionsNotificationNeeded()) return;
  // Cleared before the event is raised, so that a listener asking for the flag gets the new value.
  missions->SetNewMissionsNotificationNeeded(false);
  OnNotificationStateChanged.Raise();
}
void DailyMissionsPopup::Hide(const HideRequest& request) {
  // InitializeProgress starts these effects whenever the bonus is not yet claimed, so closing has
  // to end them.
  idleShine_.Stop();
  idleBackShine_.Stop();
  GUIPopup::Hide(request);
}

void DailyMissionsPopup::InitializeItems() {
  auto missions = MissionsManager::Instance()->CurrentMissions();
  // Stable, so equal missions keep their given order: in progress A, claimed B, reached C, in
  // progress D becomes C, A, D, B.
  std::ranges::stable_sort(missions, {}, Priority);
  // Rows are reused and their number never shrinks. With 5 rows and 3 missions, the last two are
  // switched off below.
  while (slots_.size() < missions.size())
    slots_.emplace_back(GetWorld().Instantiate(*slotTemplate, *container).Get<DailyMissionSlot>());
  for (std::size_t i = 0; i < slots_.size(); ++i) {
    slots_[i]->GetNode().SetActive(i < missions.size());
    if (i < missions.size()) slots_[i]->Initialize(*missions[i]);
  }
}
void DailyMissionsPopup::InitializeProgress() {
  const auto missions = MissionsManager::Instance();
  const int claimed = missions->MissionsCountWithProgress(MissionProgressType::Claimed);
  const auto all = static_cast<int>(missions->CurrentMissions().size());
  // With 2 of 5 claimed the bonus is in progress, the text reads 2/5 and the bar stands at 0.4. At
  // 5 of 5 the manager's flag decides between ready and claimed.
  mainRewardState_ = claimed < all                       ? MainRewardStateType::InProgress
                     : missions->IsBonusRewardWasClaimed ? MainRewardStateType::Claimed
                                                         : MainRewardStateType::ReadyToClaim;
  rewardValueText->SetText(LocalizationManager::FormatNumber(missions->CurrentMainRewardValue.Get()));
  progressText->SetText(fmt::format("{}/{}", claimed, all));
  // The comparison also keeps an empty list from dividing by zero.
  progressFill->fillAmount = claimed < all ? static_cast<float>(claimed) / static_cast<float>(all) : 0;
  progressGroup->SetActive(mainRewardState_ == MainRewardStateType::InProgress);
  countdownGroup->SetActive(mainRewardState_ == MainRewardStateType::Claimed);
  claimGroup->SetActive(mainRewardState_ == MainRewardStateType::ReadyToClaim);
  chest->texture = mainRewardState_ == MainRewardStateType::Claimed ? openChestPicture : closedChestPicture;
  if (mainRewardState_ == MainRewardStateType::Claimed) {
    idleShine_.Stop();
    idleBackShine_.Stop();
    // Written at once, or the label would show old text until Tick next comes round.
    UpdateTimerLabel();
  } else {
    idleShine_.Play(ParticleSystemKeys::DAILY_MISSION_GOLD_IDLE_SHINE, *iconFxContainer);
    idleBackShine_.Play(ParticleSystemKeys::POPUP_BACK_SHINE, *iconFxFrontContainer);
  }
}

void DailyMissionsPopup::Tick(float) {
  // Unscaled time, so the countdown goes on when the game's time is slowed or halted.
  timer_ += Clock::Main().UnscaledStep();
  if (timer_ < 1) return;
  timer_ = 0;
  if (mainRewardState_ == MainRewardStateType::Claimed) UpdateTimerLabel();
}
void DailyMissionsPopup::UpdateTimerLabel() {
  const auto missions = MissionsManager::Instance();
  timerText->SetText(ToHHMMSS(missions->Generator().MissionsGenerationNextDate() - missions->CurrentTimerTime()));
}

void DailyMissionsPopup::OnClaimButtonClicked() {
  MissionsManager::Instance()->ClaimBonusReward();
  PlayOnce(ParticleSystemKeys::DAILY_MISSION_MAIN_REWARD_CLAIM, *iconFxContainer);
  ResultPopUp = "accept";
  // Comes after ClaimBonusReward, whose flag moves the state to claimed and swaps the shine for
  // the countdown.
  InitializeProgress();
}
void DailyMissionsPopup::MissionsManager_OnMissionClaimed() {
  // The rows are not sorted again here, so the one just claimed keeps its place under the player's
  // finger until the list is next rebuilt.
  InitializeProgress();
  PlayOnce(ParticleSystemKeys::DAILY_MISSION_UNLOCK_BUTTON, *fxButtonContainer);
  Bounce(*tweenButtonBounceScale);
  Bounce(*tweenMainRewardScale);
  OnNotificationStateChanged.Raise();
}
