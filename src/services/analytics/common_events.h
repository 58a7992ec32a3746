#pragma once
#include "engine/scene/event.h"
#include "services/ads/ad_types.h"
#include "services/analytics/analytics_sender_service.h"

ENUM(LevelResult, Complete = 0, Fail = 1, Exit = 2, Reload = 3, Skip = 4)

// One thing that happened to an ad, in the words of analytics.
struct ADSAnalyticsInfo {
  struct VideoAdsAvailableResult {
    static constexpr auto Success = "success", NotAvailable = "not_available";
  };
  struct VideoAdsStartedResult {
    static constexpr auto Start = "start", Fail = "fail";
  };
  struct VideoAdsWatchResult {
    static constexpr auto Watched = "watched", Clicked = "clicked", Canceled = "canceled";
  };

  std::string adType, placement, result;
  bool connection;           // there is some network
  AnalyticsParameters data;  // "network", "creo_id" and "revenue"; null for a mere check

  static ADSAnalyticsInfo GetAvailableInfo(AdModule adModule, const std::string& adPlacement, bool isAvailable);
  static ADSAnalyticsInfo GetStartInfo(AdModule adModule, const std::string& adPlacement,
                                       AdActionResultType responseResultType, AnalyticsParameters data);
  static ADSAnalyticsInfo GetWatchInfo(AdModule adModule, const std::string& adPlacement,
                                       AdActionResultType responseResultType, AnalyticsParameters data);
  static ADSAnalyticsInfo GetClickInfo(AdModule adModule, const std::string& adPlacement, AnalyticsParameters data);
  static std::string ModuleToStrAppmetrica(AdModule adModule);
};

// Where the match, the request for a rating and the ads report what happens, without knowing who listens.
struct CommonEvents {
  static inline Event<const ADSAnalyticsInfo&> OnVideoAdsAvailable, OnVideoAdsStarted, OnVideoAdsWatch;
  static inline Event<const std::string&, const std::string&, const std::string&, bool>
      SendVideoAdsAvailable;                              // kind of ad, placement, result, connection
  static inline Event<const std::string&, int> OnRateUs;  // reason, result
  static inline Event<> OnLevelStart;
  static inline Event<int, LevelResult, const std::string&> OnLevelFinish;  // seconds, and the kind of kick
  static inline Event<const std::string&, int> HitHappened;                 // what was hit, distance

  static void SendAdAvailabilityCheck(AdModule adModule, bool isAvailable, const std::string& adPlacement);
  static void SendAdShow(AdModule adModule, AdActionResultType responseResultType, const std::string& placement,
                         AnalyticsParameters data);
  static void SendAdClick(AdModule adModule, const std::string& placement, AnalyticsParameters data);
  // Says nothing of an ad that was clicked: that has been told.
  static void SendAdHide(AdModule adModule, AdActionResultType responseResultType, const std::string& placement,
                         AnalyticsParameters data);
  // What an ad has earned goes straight to the services that add it up.
  static void SendImpressionData(const std::string& adNetworkName, const std::string& impressionJsonData,
                                 const std::string& adIdentifier, double revenue);
  static void SendRateUs(const std::string& reason, int rateUsResult) { OnRateUs.Raise(reason, rateUsResult); }
  static void SendLevelStart() { OnLevelStart.Raise(); }
  static void SendLevelFinish(int levelTimeInSeconds, LevelResult levelResult, const std::string& kickType) {
    OnLevelFinish.Raise(levelTimeInSeconds, levelResult, kickType);
  }
  static void SendHit(const std::string& result, int distance) { HitHappened.Raise(result, distance); }

 private:
  static inline bool adClicked_ = false;
};
