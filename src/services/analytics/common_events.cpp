/*
 * Describes what happens to ads in the words of analytics and raises it as events for whoever
 * subscribes. Show, click and hide share one static flag, through which a click takes the place of
 * the result that hiding would report. Earnings take another path: they bypass these events and go
 * straight to Firebase and, where there is one, to the attribution SDK.
 */
#include "services/analytics/common_events.h"

#include "core/platform/network_reachability_handler.h"
#include "engine/log.h"
#include "engine/reflect/json.h"
#include "services/analytics/data_services.h"
#include "services/analytics/firebase_manager.h"

namespace {
std::string TextIn(const nlohmann::json& json, const char* key) {
  // For anything but an object found equals end(), so the check below also covers text that
  // couldn't be read as an object. A value of another type gives an empty text too.
  const auto found = json.is_object() ? json.find(key) : json.end();
  return found != json.end() && found->is_string() ? found->get<std::string>() : "";
}
void LogPurchase(const char* name, const AnalyticsParameters& parameters) {
  FirebaseManager::LogEvent(name, parameters);
  LogInfo("[AdRevenue - Firebase] Event {} logged with data: {};", name, Printable(parameters.dump()));
}
}  // namespace

std::string ADSAnalyticsInfo::ModuleToStrAppmetrica(AdModule adModule) {
  switch (adModule) {
    case AdModule::None:
      return "none";
    case AdModule::RewardedVideo:
      return "rewarded";
    case AdModule::Interstitial:
      return "interstitial";
    case AdModule::Banner:
      return "banner";
  }
  // Reached by a value that matches no case above; the ad type is then empty.
  return "";
}
ADSAnalyticsInfo ADSAnalyticsInfo::GetAvailableInfo(AdModule adModule, const std::string& adPlacement,
                                                    bool isAvailable) {
  // The empty braces at the end leave data null, which marks a mere availability check.
  return {ModuleToStrAppmetrica(adModule),
          adPlacement,
          isAvailable ? VideoAdsAvailableResult::Success : VideoAdsAvailableResult::NotAvailable,
          NetworkReachabilityHandler::IsOnline(),
          {}};
}
ADSAnalyticsInfo ADSAnalyticsInfo::GetStartInfo(AdModule adModule, const std::string& adPlacement,
                                                AdActionResultType responseResultType, AnalyticsParameters data) {
  // Any result other than Success is reported as a failed start.
  const bool hasStarted = responseResultType == AdActionResultType::Success;
  return {ModuleToStrAppmetrica(adModule), adPlacement,
          hasStarted ? VideoAdsStartedResult::Start : VideoAdsStartedResult::Fail,
          NetworkReachabilityHandler::IsOnline(), std::move(data)};
}
ADSAnalyticsInfo ADSAnalyticsInfo::GetWatchInfo(AdModule adModule, const std::string& adPlacement,
                                                AdActionResultType responseResultType, AnalyticsParameters data) {
  // Any result other than Success counts as canceled, so this never yields the clicked result;
  // GetClickInfo does that.
  const bool isWatched = responseResultType == AdActionResultType::Success;
  return {ModuleToStrAppmetrica(adModule), adPlacement,
          isWatched ? VideoAdsWatchResult::Watched : VideoAdsWatchResult::Canceled,
          NetworkReachabilityHandler::IsOnline(), std::move(data)};
}
ADSAnalyticsInfo ADSAnalyticsInfo::GetClickInfo(AdModule adModule, const std::string& adPlacement,
                                                AnalyticsParameters data) {
  return {ModuleToStrAppmetrica(adModule), adPlacement, VideoAdsWatchResult::Clicked,
          NetworkReachabilityHandler::IsOnline(), std::move(data)};
}

void CommonEvents::SendAdAvailabilityCheck(AdModule adModule, bool isAvailable, const std::string& adPlacement) {
  OnVideoAdsAvailable.Raise(ADSAnalyticsInfo::GetAvailableInfo(adModule, adPlacement, isAvailable));
}
void CommonEvents::SendAdShow(AdModule adModule, AdActionResultType responseResultType, const std::string& placement,
                              AnalyticsParameters data) {
  // Cleared with each show, even one that failed to start, so that a click on an earlier ad
  // doesn't silence the hide of this one.
  adClicked_ = false;
  OnVideoAdsStarted.Raise(ADSAnalyticsInfo::GetStartInfo(adModule, placement, responseResultType, std::move(data)));
}
void CommonEvents::SendAdClick(AdModule adModule, const std::string& placement, AnalyticsParameters data) {
  // A click is raised on the watch event, as the final result of the ad. Show, click, hide thus
  // gives "start" and "clicked"; show and a successful hide give "start" and "watched".
  OnVideoAdsWatch.Raise(ADSAnalyticsInfo::GetClickInfo(adModule, placement, std::move(data)));
  adClicked_ = true;
}
void CommonEvents::SendAdHide(AdModule adModule, AdActionResultType responseResultType, const std::string& placement,
                              AnalyticsParameters data) {
  if (!adClicked_)
    OnVideoAdsWatch.Raise(ADSAnalyticsInfo::GetWatchInfo(adModule, placement, responseResultType, std::move(data)));
}

void CommonEvents::SendImpressionData(const std::string& adNetworkName, const std::string& impressionJsonData,
                                      const std::string& adIdentifier, double revenue) {
  // Written as a negation so that NaN is turned away along with negative amounts: each comparison
  // with NaN is false. Zero passes and is reported.
  if (!(revenue >= 0)) return;
  // Serves only for the country and the ad format. If it can't be read, those two are empty texts
  // and the revenue is still sent.
  const auto impression = TryParseJson(impressionJsonData);
  LogInfo("[AdRevenue] Try to send: adNetworkName = {};  revenue = {};", Printable(adNetworkName), revenue);
  // The same amount is logged under two event names with different parameter names, so a change to
  // the value or the currency has to be made in both, and in the attribution call below.
  LogPurchase("purchase", {{"adUnitIdentifier", adIdentifier},
                           {"currency", "USD"},
                           {"networkName", adNetworkName},
                           {"value", revenue},
                           {"location", TextIn(impression, "country_code")}});
  LogPurchase("ad_impression", {{"ad_platform", "AppLovin"},
                                {"ad_source", adNetworkName},
                                {"ad_unit_name", adIdentifier},
                                {"ad_format", TextIn(impression, "ad_format")},
                                {"value", revenue},
                                {"currency", "USD"}});
  // Firebase has been told by now; a build without the attribution SDK ends here.
  if (!DataServices::attribution) return;
  // The braces fill AdRevenue by position: monetization network, mediation network, currency,
  // amount. The second argument, the extra parameters, stays empty.
  DataServices::attribution->LogAdRevenue({adNetworkName, "max", "USD", revenue}, {});
  LogInfo(
      "[AdRevenue - Appsflyer] Event af_ad_revenue logged with data: adNetworkName = {};  revenue = {}; "
      "revenueCurrency = USD",
      Printable(adNetworkName), revenue);
}
