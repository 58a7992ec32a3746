/*
 * Keeps the latest answer of the attribution service about the origin of this installation, and
 * folds such answers into a lasting record. The constructor subscribes to four events: both
 * successes are parsed by Read, both failures only mark that an answer came. Merge then combines
 * the current answer with what was remembered.
 */
#include "services/analytics/apps_flyer_attribution.h"

#include "engine/log.h"
#include "services/analytics/apps_flyer_service.h"
#include "services/consent/ucm_config.h"
#include "services/remote_config/remote_config_service.h"

AppsFlyerAttribution::AppsFlyerAttribution(AppsFlyerService& appsFlyer) {
  received_ = appsFlyer.ConversionDataReceived.Subscribe([this](const std::string& text) {
    LogInfo("[AppsFlyer] onConversionDataSuccess {}", Printable(text));
    Read(text, true);
  });
  openReceived_ = appsFlyer.AppOpenAttributionReceived.Subscribe([this](const std::string& text) {
    LogInfo("[AppsFlyer] onAppOpenAttribution {}", Printable(text));
    Read(text, false);
  });
  failed_ = appsFlyer.ConversionDataFailed.Subscribe([this](const std::string& error) {
    LogInfo("[AppsFlyer] onConversionDataFail {}", Printable(error));
    hasReceivedAttribution_ = true;
  });
  openFailed_ = appsFlyer.AppOpenAttributionFailed.Subscribe([this](const std::string& error) {
    LogInfo("[AppsFlyer] onAppOpenAttributionFailure {}", Printable(error));
    hasReceivedAttribution_ = true;
  });
}

void AppsFlyerAttribution::Read(const std::string& text, bool isConversion) {
  hasReceivedAttribution_ = true;  // whatever it says: others wait for it
  try {
    // If parsing throws, the fields keep what an earlier answer gave them, or organic with empty
    // names if there was none.
    const auto data = ReadDocument<MediaSourceAttributionData>(text);
    isOrganic_ = data.IsOrganic();
    adNetworkSource_ = data.media_source;
    campaignSource_ = data.campaign;
    // Only conversion data goes on to the remote config; an app-open answer changes just the
    // fields here.
    if (isConversion) RemoteConfigService::SetMediaSource(data);
  } catch (const std::exception& e) {
    LogWarning("[AppsFlyer] {}", e.what());
  }
}

void AttributionData::Merge(const AppsFlyerAttribution& attribution) {
  // A first organic answer gives true && (false || true), so true. After a campaign has made it
  // false, a later organic answer gives true && (false || false), still false.
  isOrganic = attribution.IsOrganic() && (isOrganic || !hasData);  // once a campaign, always one
  hasData = true;
  const auto& source = attribution.AdNetworkSource();
  // A blank source keeps the remembered one.
  if (source.find_first_not_of(" \t\r\n") != source.npos) mediaSource = source;
  if (!attribution.CampaignSource().empty()) campaignSource = attribution.CampaignSource();
}
