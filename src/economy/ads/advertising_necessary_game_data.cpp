/*
 * Passes the deletion of personal data and changes of the match count on to advertising, which
 * takes that count for the player's level. Without a statistics record the level is 0.
 */
#include "economy/ads/advertising_necessary_game_data.h"

#include "economy/record/statistics_manager.h"
#include "services/consent/privacy_events.h"

// The callback holds a pointer to this object, so it must be unsubscribed before the object goes.
AdvertisingNecessaryGameData::~AdvertisingNecessaryGameData() { EventDispatcher::Unsubscribe(dataDeletion_); }
void AdvertisingNecessaryGameData::InitListeners() {
  dataDeletion_ = EventDispatcher::Subscribe<PrivacyPersonalDataDeletingDetected>(
      [this](const auto&) { OnPersonalDataDeletingDetect.Raise(); });
  matchesCountChanged_ =
      StatisticsManager::OnMatchesCountChanged.Subscribe([this](int count) { OnPlayerLevelUpdate.Raise(count); });
}
int AdvertisingNecessaryGameData::CurrentPlayerLevel() const {
  const auto record = StatisticsManager::InstanceIfExist();
  return record ? record->MatchesCount() : 0;
}
