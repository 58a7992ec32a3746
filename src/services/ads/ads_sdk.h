#pragma once
#include <map>
#include <string>

#include "engine/time/task.h"
#include "services/ads/ad_types.h"

// One of the two outside libraries that serve ads.
class IAdsSdk {
 public:
  struct Start {
    std::string sdkKey, userId;
    std::string apiKey, appId;  // of the library that stands before the mediation
    bool verbose = false;
    std::map<std::string, std::string> extraParameters = {};
  };
  virtual ~IAdsSdk() = default;
  virtual Task<bool> Initialize(Start start) = 0;  // whether it works now
  virtual Task<AdActionResultType> ShowRewardedVideo(std::string placement) = 0;
  virtual bool HasUserConsent() const = 0;
  virtual void SetHasUserConsent(bool hasConsent) = 0;
  virtual void SetDoNotSell(bool doNotSell) = 0;
};

// What stands in for either on a desktop. Its videos are a short break with a countdown.
class LocalAdsSdk : public IAdsSdk {
 public:
  Task<bool> Initialize(Start start) override;
  Task<AdActionResultType> ShowRewardedVideo(std::string placement) override;
  bool HasUserConsent() const override { return hasUserConsent_; }
  void SetHasUserConsent(bool hasConsent) override { hasUserConsent_ = hasConsent; }
  void SetDoNotSell(bool) override {}

 private:
  bool hasUserConsent_ = false;
};
