#pragma once
#include "services/ads/advertising_service.h"

using AdCallback = std::function<void(AdActionResultType)>;

// Stands between the manager and the modules for one kind of ad: finds one that has an ad ready, remembers for whom it
// is shown, and answers him once.
class AdvertisingController {
 public:
  AdvertisingController() = default;
  AdvertisingController(const AdvertisingController&) = delete;
  virtual ~AdvertisingController() = default;

  void Initialize(const std::vector<IAdvertisingService*>& services);
  bool IsShowing() const { return isShowing_; }
  const std::string& AdvertisingPlacement() const { return placement_; }
  Event<AdModule, const AdReport&> OnAdShow, OnAdHide;

 protected:
  virtual bool IsMine(const EventAdsImplementor& module) const = 0;
  virtual void Module_OnAdShow(IAdvertisingService& service, AdModule module, const AdReport& report);
  void Answer(AdActionResultType result);  // the one who waits, if any still does
  template <class T>
  T* FindReady(bool (T::*isReady)() const) const {
    for (auto* module : modules_)
      if (auto* mine = static_cast<T*>(module); (mine->*isReady)()) return mine;
    return nullptr;
  }
  // Whether an ad may be asked for now; then the callback waits for its end.
  bool Begin(const std::string& placement, const AdCallback& callback);

  std::vector<EventAdsImplementor*> modules_;  // of the services that have started
  std::string placement_ = "EMPTY_PLACEMENT";  // of the current or last show
  AdCallback callback_;
  bool isShowing_ = false;

 private:
  void Module_OnAdHide(IAdvertisingService& service, AdModule module, const AdReport& report);
  void Module_OnAdClick(IAdvertisingService& service, AdModule module, const AdReport& report) const;
  std::map<IAdvertisingService*, std::vector<Subscription>> subscriptions_;
};

class InterstitialController : public AdvertisingController {
 public:
  static constexpr auto IsFirstInterstitialShownKey = "IsFirstInterstitialShown";
  bool IsInterstitialAvailable() const { return FindReady(&InterstitialModuleImplementor::IsInterstitialAvailable); }
  void ShowInterstitial(const std::string& placement, const AdCallback& callback);

 private:
  bool IsMine(const EventAdsImplementor& module) const override;
};

class RewardedVideoController : public AdvertisingController {
 public:
  bool IsRewardedVideoAvailable() const { return FindReady(&RewardedVideoModuleImplementor::IsVideoAvailable); }
  void ShowVideo(const std::string& placement, const AdCallback& callback);
  void SendAdAvailabilityCheck(const std::string& placement, bool isAdAvailable) const;

 private:
  bool IsMine(const EventAdsImplementor& module) const override;
  std::string lastPlacement_;
  bool notAvailableSent_ = false;
};

class BannerController : public AdvertisingController {
 public:
  bool IsBannerAvailable() const { return FindReady(&BannerModuleImplementor::IsBannerAvailable); }
  void ShowBanner(const std::string& placement, const AdCallback& callback);
  void HideBanner(const AdCallback& callback);
  void SetPlacement(const std::string& placement) { placement_ = placement; }

 private:
  bool IsMine(const EventAdsImplementor& module) const override;
  void Module_OnAdShow(IAdvertisingService& service, AdModule module, const AdReport& report) override;
  BannerModuleImplementor* active_ = nullptr;
};

// Counts the ads for other games, so that a day has no more than its share. The day begins with its first ad.
class CrossPromoController : public AdvertisingController {
 public:
  void UpdateInterstitialDailyData();
  int CountInterstitialShownPerDay() const;
  bool IsInterstitialAvailable();
  void ShowInterstitial(const std::string& placement, const AdCallback& callback);

 private:
  bool IsMine(const EventAdsImplementor& module) const override;
  void Module_OnAdShow(IAdvertisingService& service, AdModule module, const AdReport& report) override;
};
