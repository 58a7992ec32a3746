/*
 * Opens at most one request after a match, and only when ProposalManager finds that the last
 * flight ended well enough. The priorities are walked in order, and the first request that is due
 * is taken. Taking it writes its show time at once, so merely asking for the type uses up the
 * turn.
 */
#include "ui/offers/proposal_popups_controller.h"

#include "core/gui/gui_popup_manager.h"
#include "economy/record/statistics_manager.h"
#include "ui/offers/invite_manager.h"
#include "ui/offers/proposal_manager.h"
#include "ui/offers/rate_me_manager.h"

void ProposalPopupsController::ShowProposalPopup() {
  if (!ProposalManager::Instance()->IsFeedbackProposalAvailable()) return;
  const auto type = GetAvailableProposalPopupType();
  if (type != GUIPopupType::None)
    GUIPopupManager::Instance()->ShowPopup(type, "finish_level", {.isDuplicationAllowed = true});
}

GUIPopupType ProposalPopupsController::GetAvailableProposalPopupType() {
  constexpr int kMostNewMatches = 2;  // new players are left alone
  // Two finished matches still give nothing; the third is the first that can.
  if (StatisticsManager::Instance()->MatchesFinished <= kMostNewMatches) return GUIPopupType::None;
  // Types other than these two are passed over. The type is tested first, so a request that isn't
  // chosen keeps its show time.
  for (const auto type : popupsPriority_)
    if ((type == GUIPopupType::RateUs && TryTakeRateUs()) || (type == GUIPopupType::Invite && TryTakeInvite()))
      return type;
  return GUIPopupType::None;
}
bool ProposalPopupsController::TryTakeRateUs() const {
  const auto rating = RateMeManager::Instance();
  const DateTime now = DateTime::Now();
  // The cooldown is in hours: 72 become 259200 seconds, and more than that must have passed.
  if (!rating->IsRateMeAvailable() ||
      SecondsOf(now - rating->LastRateUsShowTime.Get()) <= double{rateUsPopupCooldown_} * 3600)
    return false;
  // Blocks further rating requests in this session, through IsRateMeAvailable.
  rating->IsRateUsShownInSession = true;
  rating->LastRateUsShowTime = now;
  return true;
}
bool ProposalPopupsController::TryTakeInvite() {
  const auto record = StatisticsManager::Instance();
  const DateTime now = DateTime::Now(), last = record->LastInvitePopupShowTime;
  // Both a later date and more than two hours are needed. After a showing at 23:30, 00:30 is a new
  // day but too soon; after one at 10:00, 15:00 is late enough but the same day.
  if (!InviteManager::Instance()->IsInviteAvailable() || now.Date() <= last.Date() ||
      now - last <= std::chrono::hours(2))
    return false;
  record->LastInvitePopupShowTime = now;
  return true;
}
