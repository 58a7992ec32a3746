/*
 * Shows the invitation count and the gem reward, and passes the send button's click to
 * InviteManager. After a successful share OnRewardReceived closes the popup first, and the share's
 * callback follows.
 */
#include "ui/offers/invite_popup.h"

#include "core/keys/localization_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/localization_manager.h"
#include "ui/offers/invite_manager.h"
#include "ui/offers/proposal_manager.h"

template struct Registered<InvitePopup>;

void InvitePopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(sendButton->clicked, [this] {
    // The share may outlast this popup, so the callback tests a Ref instead of trusting a captured
    // this. A forced reward arrives here without the event, so it refreshes the count and leaves
    // the popup open.
    InviteManager::Instance()->InviteForReward([self = Ref<InvitePopup>(this)](bool) {
      if (self) self->UpdateFriendsCount();
    });
  });
  Listen(InviteManager::OnRewardReceived, [this] {
    ResultPopUp = "get";
    Hide();
  });
}
void InvitePopup::Show(const ShowRequest& request) {
  UpdateFriendsCount();
  GUIPopup::Show(request);
  shine_.Play(ParticleSystemKeys::POPUP_BACK_SHINE, *effectParentTransform);
  rewardTextMesh->SetText(fmt::format("+ {}", ProposalManager::Instance()->GetSocialRewardValue(popupType)));
}
void InvitePopup::Hide(const HideRequest& request) {
  shine_.Stop();
  GUIPopup::Hide(request);
}
void InvitePopup::UpdateFriendsCount() {
  const auto invites = InviteManager::Instance();
  // With 2 of 5 invitations sent, the label ends in 2, the prefix text and 5.
  invitedFriendsCountLabel->SetText(fmt::format(
      "{} {}{}{}", LocalizationManager::GetTextByKey(LocalizationKeys::POPUP_INVITE_LABEL_BOTTOM),
      invites->InvitesCount.Get(),
      LocalizationManager::GetTextByKey(LocalizationKeys::POPUP_INVITE_BOTTOM_LABEL_PREFIX), invites->InvitesNeeded()));
}
