/*
 * Sends the player to the promo page and pays gems when the game regains focus. The popup type
 * kept in between links the two halves: GetSocialRewardFromPopupType sets it, the focus listener
 * acts only while it is set, and ReceiveReward clears it.
 */
#include "ui/offers/social_manager.h"

#include "core/platform/intent_service.h"
#include "core/platform/promo_fetch_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/links.h"
#include "ui/offers/proposal_manager.h"

template struct Registered<SocialManager>;

void SocialManager::OnEnable() {
  Listen(IntentService::OnFocusChanged, [this](bool hasFocus) {
    if (hasFocus && currentRewardPopupType_ != GUIPopupType::None) ReceiveReward();
  });
}
void SocialManager::OnStart() { cheats_ = StaticContainer::Get<ICheatController>(StaticType::CheatController); }

std::string SocialManager::SocialUrlLink() {
  return KxPromoFetchManager::PromoFetcherActiveUnit(KxPromoPlacementType::PeriodicalShow).promoURL;
}
void SocialManager::GetSocialRewardFromPopupType(GUIPopupType popupType) {
  const std::string link = SocialUrlLink();
  // Without a link there is no reward, even a forced one. A forced reward skips Links::Open, as
  // the condition stops at its first half.
  if (link.empty() || !(IsRewardForced() || Links::Open(link))) return;
  KxPromoFetchManager::VisitActiveUnit(KxPromoVisitType::Opened);
  currentRewardPopupType_ = popupType;
}
void SocialManager::ReceiveReward() {
  // The exchange clears the pending type while reading it, so the next focus gain does not pay
  // again.
  const int gems =
      ProposalManager::Instance()->GetSocialRewardValue(std::exchange(currentRewardPopupType_, GUIPopupType::None));
  // Raised even for a reward of 0, so listeners hear of the return whether or not gems follow.
  OnRewardReceived.Raise();
  if (gems > 0) StatisticsManager::Instance()->AddGems(static_cast<float>(gems), "social_reward", "action_reward");
}
void SocialManager::SetSkippedSocialOffer(GUIPopupType) {
  KxPromoFetchManager::PromoFetcherActiveUnit(KxPromoPlacementType::PeriodicalShow);
  KxPromoFetchManager::VisitActiveUnit(KxPromoVisitType::Skipped);
}
