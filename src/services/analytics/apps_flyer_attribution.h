#pragma once
#include "engine/reflect/reflect.h"
#include "engine/scene/event.h"

class AppsFlyerService;

// Where this installation came from, as the attribution service says: by itself, or from a campaign.
class AppsFlyerAttribution {
 public:
  explicit AppsFlyerAttribution(AppsFlyerService& appsFlyer);

  bool HasReceivedAttribution() const { return hasReceivedAttribution_; }  // also when the service had no answer
  bool IsOrganic() const { return isOrganic_; }
  const std::string& AdNetworkSource() const { return adNetworkSource_; }
  const std::string& CampaignSource() const { return campaignSource_; }

 private:
  void Read(const std::string& text, bool isConversion);

  bool hasReceivedAttribution_ = false, isOrganic_ = true;
  std::string adNetworkSource_, campaignSource_;
  Subscription received_, failed_, openReceived_, openFailed_;
};

// What is remembered of all answers together.
struct AttributionData {
  bool hasData = false, isOrganic = false;
  std::string mediaSource, campaignSource;
  REFLECT(AttributionData, hasData, isOrganic, mediaSource, campaignSource)
  void Merge(const AppsFlyerAttribution& attribution);
};
