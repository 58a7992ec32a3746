/*
 * Keeps one menu cell in step with the offer that ProposalManager currently names. Nearly
 * everything goes through Refresh, which Initialize, a return from the background and the closing
 * of the gift or roulette screen all call; it switches the cell on or off, fills in its look and
 * decides on the alert. The chest's timer events update the button between refreshes.
 * LastMenuProposalType, kept in ProposalManager, remembers which offer the player has already
 * looked at.
 */
#include "ui/menu/gui_proposal_control.h"

#include "core/effects/particle_system_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/localization_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/common_utility.h"
#include "core/util/localization_manager.h"
#include "core/util/time_texts.h"
#include "gameplay/game_manager.h"

template struct Registered<GUIProposalControl>;

void GUIProposalControl::OnEnable() {
  GUIMovingMenuControl::OnEnable();
  Listen(proposalButton->clicked, &GUIProposalControl::ProposalButton_OnClick);
  Listen(ProposalManager::OnFreeChestTimerTimeChange, &GUIProposalControl::ShowTimeLeft);
  Listen(ProposalManager::OnFreeChestStateChange, &GUIProposalControl::FreeChestStateChanged);
  // Time spent in the background may have changed the offer or the countdown, so the cell is read
  // anew on return.
  Listen(GameManager::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan) {
    if (!isEnteredBackground) Refresh();
  });
  Listen(GUIScreen::OnHide, [this](GUIScreen& screen) {
    if (screen.screenType == GUIScreenType::DailyGift || screen.screenType == GUIScreenType::Roulette) Refresh();
  });
}

void GUIProposalControl::Initialize(float size, float foldedSize, bool isVisible) {
  GUIMovingMenuControl::Initialize(size, foldedSize, isVisible);
  // The effect is created once and reused if Initialize runs again; CreateSystem may give nothing,
  // hence the second test.
  if (!proposalEffectHandler_)
    proposalEffectHandler_ = ParticleSystemManager::Instance()->CreateSystem(
        ParticleSystemKeys::MENU_SCREEN_GIFT_SHINE, true, animationEffectParentTransform.Get());
  if (proposalEffectHandler_) proposalEffectHandler_->Play();
  // Refresh returns early without an offer and then leaves the alert alone, so it has to be off
  // beforehand.
  notificationAlert->SetActive(false);
  Refresh();
}

void GUIProposalControl::Refresh() {
  const auto proposals = ProposalManager::Instance();
  const auto offer = proposals->MenuProposalType();
  const bool isOffered = offer != MenuScreenProposalType::None;
  // The event goes out on a change only, and isEnabled_ already holds the new value by then,
  // because listeners such as MenuScreen ask IsCellEnabled while they lay out the cells.
  if (std::exchange(isEnabled_, isOffered) != isOffered) {
    CommonUtility::SetEnable(*_canvasGroup, isOffered);
    EnabledChanged.Raise(*this, isOffered);
  }
  if (!isOffered || !proposals->IsMenuScreenProposalsAvailable()) return;
  const auto info = std::ranges::find(proposalInfos, offer, &GUIProposalInfo::proposalType);
  proposalButton->SetInteractable(offer != MenuScreenProposalType::FreeChest || proposals->IsFreeChestAvailable());
  // An offer without an entry in proposalInfos keeps the previous look.
  if (info != proposalInfos.end()) {
    backgroundImage->color = info->backColor;
    iconImage->texture = info->Sprite;
    descriptionTopLabel->SetText(LocalizationManager::GetTextByKey(info->descriptionTopLabel));
    descriptionBottomLabel->SetText(LocalizationManager::GetTextByKey(info->descriptionBottomLabel));
    buttonLabel->SetText(LocalizationManager::GetTextByKey(info->buttonLabel));
  }
  // Must follow the block above, which writes the ordinary button text; the countdown replaces it
  // while the chest can't be opened yet.
  if (!proposalButton->IsInteractable()) ShowTimeLeft(proposals->SecondsToFreeChest());
  // The daily gift keeps its alert on every refresh. Another offer has one until
  // IconButton_OnClick stores it as the last seen.
  notificationAlert->SetActive(offer == MenuScreenProposalType::DailyGift || offer != proposals->LastMenuProposalType);
}

// ---- the free chest ----
void GUIProposalControl::ShowTimeLeft(int seconds) {
  if (ProposalManager::Instance()->MenuProposalType() != MenuScreenProposalType::FreeChest) return;
  buttonLabel->SetText(LocalizationManager::GetTextByKey(LocalizationKeys::PROPOSAL_FREECHEST_BUTTON_LABEL_TOP) + "\n" +
                       ToHHMMSS(std::chrono::seconds(seconds)));
}
void GUIProposalControl::FreeChestStateChanged(bool isActive) {
  // Chest events also arrive while another offer is shown, and must not touch its button.
  if (ProposalManager::Instance()->MenuProposalType() != MenuScreenProposalType::FreeChest) return;
  if (isActive) {
    Refresh();
    notificationAlert->SetActive(true);
    // Forgets that the chest was seen, so that later refreshes keep the alert on until the icon is
    // tapped again.
    ProposalManager::Instance()->LastMenuProposalType = MenuScreenProposalType::None;
  } else {
    ShowTimeLeft(ProposalManager::Instance()->SecondsToFreeChest());
  }
  proposalButton->SetInteractable(isActive);
}

void GUIProposalControl::ProposalButton_OnClick() {
  const auto offer = ProposalManager::Instance()->MenuProposalType();
  if (offer == MenuScreenProposalType::FreeChest) OnFreeChestClicked.Raise();
  if (offer == MenuScreenProposalType::DailyGift)
    GUIScreenManager::Instance()->HideCurrentAndShow(
        GUIScreenType::DailyGift, "daily_gift", {},
        {.isNeedSwitchPlane = true, .isNeedDestroyScreen = false, .isHideBeforeSwitchPlane = true});
}
void GUIProposalControl::IconButton_OnClick() {
  const auto proposals = ProposalManager::Instance();
  // A chest still counting down gives nothing to collect, so its alert goes at once instead of at
  // the next Refresh.
  if (proposals->MenuProposalType() == MenuScreenProposalType::FreeChest && !proposals->IsFreeChestAvailable())
    notificationAlert->SetActive(false);
  // Stored before the event is raised: MenuScreen answers it by activating a folded cell and
  // refreshing it, and that Refresh compares the offer with this value.
  proposals->LastMenuProposalType = proposals->MenuProposalType();
  GUIMovingMenuControl::IconButton_OnClick();
}
