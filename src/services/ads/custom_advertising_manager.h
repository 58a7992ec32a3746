#pragma once
#include "services/ads/max_advertising_service_implementor.h"

// The game's way to ask for ads.
class CustomAdvertisingManager {
 public:
  explicit CustomAdvertisingManager(MaxAdvertisingServiceImplementor& service) : service_(service) {}
  Task<> InitializeService() { co_return; }
  MaxAdvertisingServiceImplementor& GetService() { return service_; }

 private:
  MaxAdvertisingServiceImplementor& service_;
};

// What advertising knows of the game.
class AdvertisingNecessaryGameData {
 public:
  void InitListeners() {}
};
