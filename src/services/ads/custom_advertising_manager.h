#pragma once
#include "services/ads/max_advertising_service_implementor.h"

// The game's way to ask for ads.
class CustomAdvertisingManager {
 public:
  explicit CustomAdvertisingManager(MaxAdvertisingServiceImplementor& service) : service_(service) {}
  Task<> InitializeService() { co_return; }
  MaxAdvertisingServiceImplementor& GetService() { return service_; }

  void ShowVideo(const std::function<void(bool)>& callback,
                 const std::string& placement);  // true: watched, a reward is due
  void ShowInterstitial(const std::string& placement, const std::function<void()>& callback);
  void ShowBanner() {}
  void HideBanner() {}

 private:
  MaxAdvertisingServiceImplementor& service_;
};

// What advertising knows of the game.
class AdvertisingNecessaryGameData {
 public:
  void InitListeners() {}
};
