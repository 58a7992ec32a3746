#pragma once
#include <nlohmann/json.hpp>

#include "core/scheduling/services_initializer.h"
#include "services/ads/ad_types.h"

class EventAdsImplementor;

// Who serves ads: the mediation, or the simulator. Its modules, one for each kind of ad, are complete before the
// manager starts it.
class IAdvertisingService : public IInitializable {
 public:
  virtual bool IsSupportedByCurrentPlatform() const = 0;
  virtual std::string ServiceName() const = 0;  // that of "crosspromo" stays out of analytics
  virtual std::vector<EventAdsImplementor*> SupportedAdsModules() const = 0;
  virtual void SetReady() = 0;  // the game is there: ads may load
};

struct AdReport {
  AdActionResultType result = AdActionResultType::Success;
  int delay = 0;  // milliseconds since the ad was loaded
  std::string error = {}, adIdentifier = {};
  nlohmann::ordered_json data = {};  // "network", "creo_id" and "revenue"
};
struct AdImpression {
  std::string networkName, impressionJsonData, adIdentifier;
  double revenue = 0;
};

// One kind of ad of one service. It tells when a show starts or fails to start, and when a full-screen ad closes or
// the banner is hidden.
class EventAdsImplementor : public Object {
 public:
  explicit EventAdsImplementor(IAdvertisingService& service) : service_(service) {}
  Event<AdModule, const AdImpression&> OnImpressionDataReceive;
  Event<IAdvertisingService&, AdModule, const AdReport&> OnAdRespond, OnAdShow, OnAdHide, OnAdClick;

  virtual AdModule Module() const = 0;

 protected:
  void Invoke(const Event<IAdvertisingService&, AdModule, const AdReport&>& event, const AdReport& report) const {
    event.Raise(service_, Module(), report);
  }

 private:
  IAdvertisingService& service_;
};

class BannerModuleImplementor : public EventAdsImplementor {
 public:
  using EventAdsImplementor::EventAdsImplementor;
  AdModule Module() const override { return AdModule::Banner; }
  virtual bool IsBannerAvailable() const = 0;
  virtual void ShowBanner(const std::string& placementName) = 0;
  virtual void HideBanner() = 0;
  virtual void LoadBanner() = 0;
};
class InterstitialModuleImplementor : public EventAdsImplementor {
 public:
  using EventAdsImplementor::EventAdsImplementor;
  AdModule Module() const override { return AdModule::Interstitial; }
  virtual bool IsInterstitialAvailable() const = 0;
  virtual void ShowInterstitial(const std::string& placementName) = 0;
  virtual void LoadInterstitial() {}
};
class RewardedVideoModuleImplementor : public EventAdsImplementor {
 public:
  using EventAdsImplementor::EventAdsImplementor;
  AdModule Module() const override { return AdModule::RewardedVideo; }
  virtual bool IsVideoAvailable() const = 0;
  virtual void ShowVideo(const std::string& placementName) = 0;
  virtual void LoadRewardedAd() {}
};
// Full-screen ads for other games.
class CrossPromoModuleImplementor : public EventAdsImplementor {
 public:
  using EventAdsImplementor::EventAdsImplementor;
  AdModule Module() const override { return AdModule::Interstitial; }
  virtual bool IsInterstitialAvailable() const = 0;
  virtual void ShowInterstitial() = 0;
};

// What is known of the last full-screen ad that was loaded.
struct InterstitialDataContainer {
  static inline nlohmann::ordered_json Data;
};
struct RewardedDataContainer {
  static inline nlohmann::ordered_json Data;
};
