#pragma once
#include "services/ads/max_advertising_service_implementor.h"

// The game's way to ask for ads.
class CustomAdvertisingManager {
 public:
  explicit CustomAdvertisingManager(MaxAdvertisingServiceImplementor& service) : service_(service) {}
  Task<> InitializeService() { co_return; }
  MaxAdvertisingServiceImplementor& GetService() { return service_; }

  // Answers once; true: watched to the end, a reward is due. A reason for having none is told to the player.
  void ShowVideo(const std::function<void(bool)>& callback, const std::string& placement);
  // Answers when the game may go on, with or without an ad.
  void ShowInterstitial(const std::string& placement, const std::function<void()>& callback);
  void ShowBanner() {}
  void HideBanner() {}
  bool IsBannerShowing() const { return false; }
  bool IsFullScreenAdShowing() const { return isFullScreenAdShowing_; }

 private:
  Task<> PlayVideo(std::function<void(bool)> callback, std::string placement);
  MaxAdvertisingServiceImplementor& service_;
  bool isFullScreenAdShowing_ = false;
};

// What advertising knows of the game.
class AdvertisingNecessaryGameData {
 public:
  void InitListeners() {}
};
