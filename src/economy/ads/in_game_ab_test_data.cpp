/*
 * Allows the two interstitials once the count of matches reaches their thresholds: with a
 * threshold of 3, the third match is enough.
 */
#include "economy/ads/in_game_ab_test_data.h"

#include "economy/record/statistics_manager.h"

bool InGameAbTestData::isNeedShowInterstitialAfterResult() const {
  return StatisticsManager::Instance()->MatchesCount() >= AfterResultInterstitialLevel;
}
bool InGameAbTestData::isNeedShowInGameRestartInterstitial() const {
  return StatisticsManager::Instance()->MatchesCount() >= InGameRestartInterstitialLevel;
}
