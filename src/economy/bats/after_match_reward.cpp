/*
 * Shows the coins after a match, with an interstitial before them when one is due. Otherwise the
 * coins come at once.
 */
#include "economy/bats/after_match_reward.h"

#include "core/gui/gui_popup_manager.h"
#include "core/scheduling/scheduler.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/record/statistics_manager.h"

namespace {
void ShowCoins() { GUIPopupManager::Instance()->ShowPopup(GUIPopupType::MoneyFlying, "show_interstitial"); }
}  // namespace

bool IsInterstitialDue(const InGameAbTestData& settings) {
  const auto record = StatisticsManager::Instance();
  // With a delay of 2 and the last ad at match 3, match 5 gives 2 > 2 and no ad; match 6 gives 3 >
  // 2 and is due.
  return record->MatchesCount() - record->LastMatchWithInterstitial > settings.interstitialMatchDelay;
}

void AfterMatchReward::Show() const {
  if (!IsInterstitialDue(settings_)) return ShowCoins();
  constexpr float kDelayAfterAd = 0.1f;
  ads_.ShowInterstitial("BeforeResult", [] {
    Scheduler::Instance().CallMethodWithDelay(GUIPopupManager::Instance(), ShowCoins, kDelayAfterAd);
  });
}
