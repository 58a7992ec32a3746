#pragma once
#include <algorithm>
#include <map>
#include <optional>
#include <string>

#include "engine/scene/event.h"
#include "engine/time/task.h"
#include "services/ads/ad_types.h"

// What an outside library tells of an ad, and of a failure.
struct SdkAd {
  std::string adUnitId, networkName, creativeId, placement;
  std::optional<double> revenue;
};
struct SdkAdError {
  std::string adUnitId, message, info;
};

// How long to wait after that many failures in a row: 2, 4, 8, 16, 32, 64, 64, … seconds.
inline int RetryPause(int failures) {
  constexpr int kMostDoublings = 6;
  return 1 << std::min(kMostDoublings, failures);
}

// One of the two outside libraries that serve ads, one ad of each kind at a time. Main thread only.
class IAdsSdk {
 public:
  struct Start {
    std::string sdkKey, userId;
    std::string apiKey, appId;  // of the library that stands before the mediation
    bool verbose = false;
    std::map<std::string, std::string> extraParameters = {};
  };
  struct Callbacks {
    Event<const SdkAd&> loaded, displayed, clicked, hidden, revenuePaid, rewardReceived;
    Event<const SdkAdError&> loadFailed, displayFailed;
  };
  virtual ~IAdsSdk() = default;
  virtual Task<bool> Initialize(Start start) = 0;  // whether it works now
  virtual std::string CountryCode() const = 0;     // of the player, once it has started

  virtual bool HasUserConsent() const = 0;
  virtual void SetHasUserConsent(bool hasConsent) = 0;
  virtual void SetDoNotSell(bool doNotSell) = 0;

  Callbacks& Of(AdModule module) { return callbacks_[module]; }
  virtual void Load(AdModule module, const std::string& adUnitId) = 0;  // waits for the start
  virtual bool IsReady(AdModule module) const = 0;
  virtual void Show(AdModule module, const std::string& placement) = 0;
  virtual void Withdraw(AdModule module) = 0;  // an ad that hasn't appeared yet never will

  // A banner, once created, is loaded again and again while it is shown.
  virtual void SetBannerExtraParameter(const std::string& key, const std::string& value) = 0;
  virtual void SetBannerWidth(int width) = 0;
  virtual void CreateBanner(const std::string& adUnitId, int position) = 0;
  virtual void ShowBanner() = 0;
  virtual void HideBanner() = 0;
  virtual bool IsTablet() const = 0;

 private:
  std::map<AdModule, Callbacks> callbacks_;
};
