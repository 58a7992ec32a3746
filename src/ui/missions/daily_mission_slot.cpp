/*
 * Fills a row from a mission, paints it according to the mission's state and passes the claim on
 * to it. Initialize binds the mission and sets what stays fixed, while Refresh repaints what
 * depends on progress and runs again after a claim. The panel for the extra reward is refreshed
 * separately, because its service can become ready at a later moment than the row.
 */
#include "ui/missions/daily_mission_slot.h"

#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/localization_manager.h"
#include "engine/scene/services.h"
#include "meta/rewards/zbd_service.h"

template struct Registered<DailyMissionSlot>;

void DailyMissionSlot::Construct(Services& services) {
  // Both lookups may come back null; the extra reward is then simply not shown.
  zbdService_ = services.Find<IZbdService>();
  zbdSettings_ = services.Find<ZbdSettings>();
}
void DailyMissionSlot::OnEnable() {
  Listen(claimButton->clicked, &DailyMissionSlot::OnClaimButtonClicked);
  if (zbdService_) Listen(zbdService_->Initialized, &DailyMissionSlot::RefreshZbdRewardPanel);
}

void DailyMissionSlot::Initialize(MissionBase& missionInfo) {
  mission_ = &missionInfo;
  iconImage->texture = mission_->Icon();
  descriptionText->SetText(mission_->MissionDescription());
  for (const auto& text : rewardTexts) text->SetText(LocalizationManager::FormatNumber(mission_->RewardValue()));
  for (const auto& image : rewardImages)
    image->texture = mission_->RewardType() == MissionRewardType::Gem ? gemPicture : coinPicture;
  zbdRewardText->SetText(std::to_string(mission_->BitcoinReward()));
  RefreshZbdRewardPanel();
  Refresh();
}
void DailyMissionSlot::Refresh() {
  const auto state = mission_->MissionProgressState();
  const bool isClaimed = state == MissionProgressType::Claimed, isReached = mission_->IsReached();
  // Claimed is tested first, so it wins over reached when both hold.
  background->texture = isClaimed ? claimedPicture : isReached ? reachedPicture : openPicture;
  // This is a copy: the new colour reaches the label only through SetStyle.
  auto style = descriptionText->Style();
  style.color = isClaimed ? lockedTextCommonColor : descriptionTextUnlockedColor;
  descriptionText->SetStyle(style);
  claimedGroup->SetActive(isClaimed);
  reachedGroup->SetActive(isReached);
  progressGroup->SetActive(!isClaimed && !isReached);
  progressFill->fillAmount = mission_->MaxProgress();
  progressText->SetText(mission_->CurrentProgressText());
}
void DailyMissionSlot::RefreshZbdRewardPanel() {
  const bool isPaid = zbdSettings_ && zbdSettings_->IsZbdEnabled && zbdService_ && zbdService_->IsInitialized();
  // The service's event can arrive before Initialize has bound a mission, hence the null check. A
  // reward of 0 hides the panel too.
  zbdRewardPanel->SetActive(isPaid && mission_ && mission_->BitcoinReward() > 0);
}
void DailyMissionSlot::OnClaimButtonClicked() {
  mission_->Claim();
  // Must follow the claim, since it reads the state that the claim changes.
  Refresh();
  ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::DAILY_MISSION_UNLOCK_BUTTON,
                                                    claimEffectParent.Get());
}
