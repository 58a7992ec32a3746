/*
 * Shows the offer of a social reward with its gems and hands the click on to SocialManager. The
 * popup stays open while the player is away: it closes with the result "get" once SocialManager
 * raises OnRewardReceived. The close button is the other way out, and it reports the offer as
 * skipped.
 */
#include "ui/offers/social_popup.h"

#include "core/gui/gui_popup_manager.h"
#include "core/keys/particle_system_keys.h"
#include "core/platform/network_reachability_handler.h"
#include "engine/ui/label.h"
#include "ui/offers/proposal_manager.h"
#include "ui/offers/social_manager.h"

template struct Registered<SocialPopup>;

void SocialPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(fetcherButton->clicked, &SocialPopup::FetcherButton_OnClick);
  Listen(SocialManager::OnRewardReceived, [this] {
    ResultPopUp = "get";
    Hide();
  });
}
void SocialPopup::Show(const ShowRequest& request) {
  // The effects are kept in shines_, one for each place, because Hide has to stop them.
  for (const auto& place : effectParentTransforms)
    shines_.emplace_back().Play(ParticleSystemKeys::POPUP_SECOND_CHEST_SHINE, *place);
  rewardLabel->SetText(fmt::format("+ {}", ProposalManager::Instance()->GetSocialRewardValue(popupType)));
  GUIPopup::Show(request);
}
void SocialPopup::Hide(const HideRequest& request) {
  for (auto& shine : shines_) shine.Stop();
  GUIPopup::Hide(request);
}
void SocialPopup::CloseButton_OnClick() {
  SocialManager::SetSkippedSocialOffer(popupType);
  GUIPopup::CloseButton_OnClick();
}
void SocialPopup::FetcherButton_OnClick() {
  // Offline, SocialManager is not called, so no reward becomes pending. A popup about the
  // connection is laid over this one instead.
  if (NetworkReachabilityHandler::IsOnline()) return SocialManager::Instance()->GetSocialRewardFromPopupType(popupType);
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::NoInternet, "click_fetch",
                                         {.isOverlayedPopup = true, .isDuplicationAllowed = true});
}
