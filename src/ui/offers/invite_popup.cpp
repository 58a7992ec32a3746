#include "ui/offers/invite_popup.h"

#include "core/util/localization_manager.h"
#include "ui/offers/invite_manager.h"
#include "ui/offers/proposal_manager.h"

template struct Registered<InvitePopup>;

void InvitePopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(sendButton->clicked, [this] {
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
  shine_.Play("FxPopupBackShine", *effectParentTransform);
  rewardTextMesh->SetText(fmt::format("+ {}", ProposalManager::Instance()->GetSocialRewardValue(popupType)));
}
void InvitePopup::Hide(const HideRequest& request) {
  shine_.Stop();
  GUIPopup::Hide(request);
}
void InvitePopup::UpdateFriendsCount() {
  const auto invites = InviteManager::Instance();
  invitedFriendsCountLabel->SetText(
      fmt::format("{} {}{}{}", LocalizationManager::GetTextByKey("ui.popup.invite.label.bottom"),
                  invites->InvitesCount.Get(), LocalizationManager::GetTextByKey("ui.popup.invite.bottom.label.prefix"),
                  invites->InvitesNeeded()));
}
