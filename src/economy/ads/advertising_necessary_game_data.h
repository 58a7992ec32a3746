/*
 * Answers what advertising asks about the game and holds the two subscriptions behind its events;
 * nothing is passed on until InitListeners is called.
 */
#pragma once
#include "core/util/event_dispatcher.h"
#include "services/ads/advertising_info.h"

// What advertising knows of the game.
class AdvertisingNecessaryGameData : public IAdvertisingNecessaryInfo {
 public:
  ~AdvertisingNecessaryGameData() override;
  void InitListeners();
  bool IsPersonalDataDeleted() const override { return false; }
  int CurrentPlayerLevel() const override;  // matches started

 private:
  EventAggregator::Token dataDeletion_;
  Subscription matchesCountChanged_;
};
