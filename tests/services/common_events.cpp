/*
 * Puts recording SDKs behind the global data services and checks what the ad, revenue, sign-in and
 * attribution code passes on to them. Both recorders write into one list, so the order between the
 * two services shows as well. Ad events go to subscribers instead, and the answers on attribution
 * come in the other way: the test raises them as the SDK would.
 */
#include "services/analytics/common_events.h"

#include "core/platform/network_reachability_handler.h"
#include "engine/time/clock.h"
#include "engine/time/waits.h"
#include "services/analytics/apps_flyer_attribution.h"
#include "services/analytics/apps_flyer_service.h"
#include "services/analytics/firebase_manager.h"
#include "services/analytics/local_data_services.h"

namespace {
struct AttributionSdk : LocalAttributionSdk {
  std::vector<std::string>& sent;
  explicit AttributionSdk(std::vector<std::string>& s) : sent(s) {}
  void Start() override {}
  void LogAdRevenue(const AdRevenue& revenue, const std::map<std::string, std::string>& parameters) override {
    sent.push_back(fmt::format("revenue {} {} {} {} {}", revenue.monetizationNetwork, revenue.mediationNetwork,
                               revenue.currencyCode, revenue.revenue, nlohmann::json(parameters).dump()));
  }
};
struct AppServicesSdk : LocalAppServicesSdk {
  std::vector<std::string>& sent;
  explicit AppServicesSdk(std::vector<std::string>& s) : sent(s) {}
  void LogEvent(const std::string& name, const AnalyticsParameters& parameters) override {
    sent.push_back(name + " " + parameters.dump());
  }
  Task<std::optional<std::string>> RequestInstallationId() override { co_return "bear-7"; }
};

class CommonEventsTest : public testing::Test {
 protected:
  CommonEventsTest() {
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    // The members exist before the constructor body runs, so both recorders can take a reference
    // to sent_.
    DataServices::attribution = std::make_unique<AttributionSdk>(sent_);
    DataServices::appServices = std::make_unique<AppServicesSdk>(sent_);
  }
  std::vector<std::string> sent_;
};

TEST_F(CommonEventsTest, AClickedAdIsToldOnce) {
  std::string told;
  const auto tell = [&](const ADSAnalyticsInfo& info) {
    told += fmt::format("{} {} {} {};", info.adType, info.placement, info.result, info.data.dump());
  };
  const auto available = CommonEvents::OnVideoAdsAvailable.Subscribe(tell);
  const auto started = CommonEvents::OnVideoAdsStarted.Subscribe(tell),
             watched = CommonEvents::OnVideoAdsWatch.Subscribe(tell);
  using enum AdActionResultType;
  CommonEvents::SendAdAvailabilityCheck(AdModule::Interstitial, false, "BeforeResult");
  CommonEvents::SendAdShow(AdModule::RewardedVideo, Success, "Chest", {{"network", "n"}});
  CommonEvents::SendAdClick(AdModule::RewardedVideo, "Chest", {});
  // The click before it has already reported this ad, so a successful end adds nothing. The hide
  // after the failed show is told again, as canceled.
  CommonEvents::SendAdHide(AdModule::RewardedVideo, Success, "Chest", {});
  CommonEvents::SendAdShow(AdModule::RewardedVideo, Error, "Chest", {});
  CommonEvents::SendAdHide(AdModule::RewardedVideo, Skip, "Chest", {});
  EXPECT_EQ(told,
            "interstitial BeforeResult not_available null;rewarded Chest start {\"network\":\"n\"};"
            "rewarded Chest clicked null;rewarded Chest fail null;rewarded Chest canceled null;");
}

TEST_F(CommonEventsTest, WhatAnAdEarnedIsToldToBothServices) {
  CommonEvents::SendImpressionData("net", R"({"country_code": "FI", "ad_format": "INTER"})", "unit", 0.25);
  EXPECT_EQ(
      sent_,
      (std::vector<std::string>{
          R"(purchase {"adUnitIdentifier":"unit","currency":"USD","networkName":"net","value":0.25,"location":"FI"})",
          R"(ad_impression {"ad_platform":"AppLovin","ad_source":"net","ad_unit_name":"unit","ad_format":"INTER","value":0.25,"currency":"USD"})",
          "revenue net max USD 0.25 {}"}));
  sent_.clear();
  // A negative revenue sends nothing at all. Zero does count, and details that can't be parsed
  // don't hold back the three reports.
  CommonEvents::SendImpressionData("net", "{}", "unit", -1);
  EXPECT_EQ(sent_.size(), 0);
  CommonEvents::SendImpressionData("net", "nonsense", "unit", 0);
  EXPECT_EQ(sent_.size(), 3);

  AppsFlyerConfig config;
  // The parameters travel in a std::map, so they arrive sorted by key and not in the order of
  // these arguments.
  AppsFlyerService(config).LogAdRevenue({"net", "max", "EUR", 0.5}, "unit", "BANNER", "road", "FI");
  EXPECT_EQ(sent_.back(),
            R"(revenue net max EUR 0.5 {"ad_type":"BANNER","ad_unit":"unit","country":"FI","placement":"road"})");
}

TEST_F(CommonEventsTest, TheAppServicesGetNumbersAndTexts) {
  // Numbers pass as they are, while null and booleans turn into texts, the latter with a capital:
  // True.
  FirebaseManager::LogEvent("e", {{"count", 3}, {"ratio", 0.5}, {"name", nullptr}, {"yes", true}});
  EXPECT_EQ(sent_.at(0), R"(e {"count":3,"ratio":0.5,"name":"null","yes":"True"})");
  // Starts as true, so a false can only have come from the callback.
  bool isSignedIn = true;
  FirebaseManager::GetModule<IFirebaseAuthentication>()->SignIn("", [&](bool is) { isSignedIn = is; });
  EXPECT_FALSE(isSignedIn);
}
TEST_F(CommonEventsTest, TheInstallationHasAnIdWhereTheServiceIs) {
  for (const char* expected : {"bear-7", ""}) {
    // Tells an empty id from a callback that never came. The second round runs after the reset
    // below and still has to call back.
    std::string id = "none came";
    FirebaseManager::GetModule<IFirebaseInstallations>()->FetchInstanceId([&](const auto& fetched) { id = fetched; });
    EXPECT_EQ(id, expected);
    DataServices::appServices.reset();  // a build without it
  }
}

TEST_F(CommonEventsTest, TheInstallsAttributionIsMerged) {
  struct Case {
    const char *answer, *source, *campaign;
    bool isOrganic;
  };
  AppsFlyerConfig config;
  AppsFlyerService service(config);
  AppsFlyerAttribution attribution(service);
  AttributionData record;
  const auto start = service.InitializeAsync("");
  EXPECT_FALSE(attribution.HasReceivedAttribution());
  // One record goes through all the rows, so their order matters. Unreadable text counts as an
  // answer too. The null campaign leaves snow from the row before and the blank source leaves tv,
  // while a blank campaign does replace snow. The last Organic doesn't undo an earlier
  // Non-organic.
  for (const auto& [answer, source, campaign, isOrganic] :
       {Case{"nonsense", "", "", true}, Case{R"({"af_status": "oRGANIC"})", "", "", true},
        Case{R"({"af_status": "Non-organic", "media_source": "web", "campaign": "snow"})", "web", "snow", false},
        Case{R"({"af_status": "Non-organic", "media_source": "tv", "campaign": null})", "tv", "snow", false},
        Case{R"({"af_status": "Organic", "media_source": " ", "campaign": " "})", "tv", " ", false}}) {
    DataServices::attribution->conversionDataSuccess.Raise(answer);
    EXPECT_TRUE(attribution.HasReceivedAttribution());
    record.Merge(attribution);
    EXPECT_EQ(std::tuple(record.mediaSource, record.campaignSource, record.isOrganic),
              std::tuple(source, campaign, isOrganic))
        << answer;
  }
  // The service itself holds the blank source of the last answer; keeping tv was the work of the
  // merge.
  EXPECT_EQ(service.MediaSource(), " ");
}
}  // namespace
