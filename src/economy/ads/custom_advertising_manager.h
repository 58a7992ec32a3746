#pragma once
#include "services/ads/advertising_manager.h"

// The game's way to ask for ads. The game is silent around a full-screen one.
class CustomAdvertisingManager : public AdvertisingManager {
 public:
  explicit CustomAdvertisingManager(const AdvertisingManagerSettings& settings);

  // Answers once; true: watched to the end, a reward is due. A reason for having none is told to the player.
  void ShowVideo(const std::function<void(bool)>& callback, const std::string& placement);
  // Answers when the game may go on, with or without an ad.
  void ShowInterstitial(const std::string& placement, const std::function<void()>& callback);

  // The banner has its place only above the flight: whoever covers that hides it for a while.
  void SetFlying(bool isFlying) { isFlying_ = isFlying; }
  void ShowBanner();
  void HideBanner();
  bool IsBannerShowing() const { return isBannerShowing_; }

 protected:
  void FillPreDefinedAvailabilityParameters() override;
  void Controller_OnAdShow(AdModule module, const AdReport& report) override;
  void Controller_OnAdHide(AdModule module, const AdReport& report) override;

 private:
  static bool AreAdsDisabled();
  void EndSilence() const;

  bool isBannerLocked_ = false, isBannerShowing_ = false, isFlying_ = false;
  bool wasOnAdBeforeShowEventProcessed_ = false;  // the sounds are off for the ad that starts now
  Subscription beforeShow_;
};
