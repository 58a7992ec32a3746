/*
 * Sends invitations by e-mail and pays gems for each one reported as sent. InviteForReward either
 * succeeds at once, when the reward is forced, or starts the Share coroutine, with isSharing_
 * letting one share run at a time. Share counts the invitation, and IsInviteAvailable turns false
 * once the count reaches invitesNeeded.
 */
#include "ui/offers/invite_manager.h"

#include "core/keys/localization_keys.h"
#include "core/platform/store_page.h"
#include "core/util/localization_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/sharing.h"
#include "ui/offers/proposal_manager.h"
#include "ui/offers/social_manager.h"

template struct Registered<InviteManager>;

bool InviteManager::IsInviteAvailable() const { return StorePage::IsKnown() && InvitesCount < invitesNeeded; }
void InviteManager::InviteForReward(std::function<void(bool)> callback) {
  // A forced reward reports success but adds no invitation or gems and raises no event.
  if (SocialManager::Instance()->IsRewardForced()) return callback(true);
  // A call during a running share is dropped, and its callback never runs.
  if (!std::exchange(isSharing_, true)) Start(Share(std::move(callback)));
}
Task<> InviteManager::Share(std::function<void(bool)> callback) {
  const bool isSent = co_await Sharing::Email(
      LocalizationManager::GetTextByKey(LocalizationKeys::SHARE_TITLE),
      LocalizationManager::GetTextByKey(LocalizationKeys::SHARE_TEXT) + "\n" + StorePage::Instance().storePageLink);
  // Cleared before the event and the callback, so that either may start another share.
  isSharing_ = false;
  if (isSent) {
    InvitesCount += 1;
    OnRewardReceived.Raise();
    const int gems = ProposalManager::Instance()->GetSocialRewardValue(GUIPopupType::Invite);
    StatisticsManager::Instance()->AddGems(static_cast<float>(gems), "social_invite", "action_reward");
  }
  callback(isSent);
}
