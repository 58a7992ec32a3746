/*
 * Starts the attribution SDK, passes its answers on as events of this class, and sends game events
 * and ad revenue to it. InitializeAsync must run before any answer can arrive, since it makes the
 * subscriptions. Sending doesn't check for that start, only that an SDK exists; without one it
 * does nothing.
 */
#include "services/analytics/apps_flyer_service.h"

#include "engine/time/waits.h"

template struct RegisteredSettings<AppsFlyerConfig>;

namespace {
// A missing key, a JSON null and text that gives no JSON object all count as "organic". A value
// that isn't a string is kept as its JSON text, so 5 becomes "5".
std::string MediaSourceIn(const std::string& conversionData) {
  const auto json = TryParseJson(conversionData);
  const auto source = json.is_object() ? json.value("media_source", nlohmann::json()) : nlohmann::json();
  if (source.is_null()) return "organic";
  return source.is_string() ? source.get<std::string>() : source.dump();
}
}  // namespace

Task<> AppsFlyerService::InitializeAsync(std::string customerUserId) {
  // The subscriptions double as the mark of a finished start. Without an SDK none are made, so a
  // later call can still start it.
  if (!answers_.empty()) {
    LogWarning("[AppsFlyer] Already initialized");
    co_return;
  }
  if (!DataServices::attribution) co_return;
  auto& sdk = *DataServices::attribution;
  Log("Init start");
  sdk.SetIsDebug(config_._isDebug);
  // Listening comes before Initialize and Start so that an early answer isn't missed; the customer
  // id is also set before Start.
  ListenTo(sdk);
  sdk.Initialize(config_._devKey, config_._appId);
  if (!customerUserId.empty()) sdk.SetCustomerUserId(customerUserId);
  sdk.Start();
  Log("Init complete");
  co_await NextFrame();
}

void AppsFlyerService::ListenTo(IAttributionSdk& sdk) {
  answers_.push_back(
      sdk.conversionDataSuccess.Subscribe([this](const std::string& text) { OnConversionDataReceived(text); }));
  answers_.push_back(sdk.conversionDataFail.Subscribe([this](const std::string& error) {
    // Failures are logged even without the debug switch, unlike the lines that go through Log.
    LogError("[AppsFlyer] onConversionDataFail {}", Printable(error));
    ConversionDataFailed.Raise(error);
  }));
  answers_.push_back(sdk.appOpenAttribution.Subscribe([this](const std::string& text) {
    Log("onAppOpenAttribution " + text);
    AppOpenAttributionReceived.Raise(text);
  }));
  answers_.push_back(sdk.appOpenAttributionFailure.Subscribe([this](const std::string& error) {
    LogError("[AppsFlyer] onAppOpenAttributionFailure {}", Printable(error));
    AppOpenAttributionFailed.Raise(error);
  }));
  if (!DataServices::appServices) return;
  answers_.push_back(DataServices::appServices->messagingTokenReceived.Subscribe([this](const std::string& token) {
    Log("Update uninstall token");  // the token itself is the player's
    // Looked up anew for each token, as the SDK may have been removed since the subscription was
    // made.
    if (DataServices::attribution) DataServices::attribution->UpdateServerUninstallToken(token);
  }));
}
void AppsFlyerService::OnConversionDataReceived(const std::string& conversionData) {
  Log("onConversionDataSuccess " + conversionData);
  // Set before the event is raised, so listeners can already read MediaSource.
  mediaSource_ = MediaSourceIn(conversionData);
  Log("media_source = " + *mediaSource_);
  ConversionDataReceived.Raise(conversionData);
}

std::string AppsFlyerService::AppsFlyerId() const {
  return DataServices::attribution ? DataServices::attribution->DeviceId() : "";
}
void AppsFlyerService::SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) const {
  std::map<std::string, std::string> texts;
  // The SDK takes only texts: nulls are left out, strings go without JSON quotes, and the rest as
  // JSON, so 3 becomes "3" and true becomes "true".
  for (const auto& [name, value] : parameters.items())
    if (!value.is_null()) texts[name] = value.is_string() ? value.get<std::string>() : value.dump();
  if (DataServices::attribution) DataServices::attribution->SendEvent(eventName, texts);
}
void AppsFlyerService::LogAdRevenue(const IAttributionSdk::AdRevenue& revenue, const std::string& adUnitId,
                                    const std::string& adFormat, const std::string& placement,
                                    const std::string& countryCode) const {
  Log("Sending ad revenue for " + adFormat);
  if (DataServices::attribution)
    DataServices::attribution->LogAdRevenue(
        revenue, {{"ad_unit", adUnitId}, {"ad_type", adFormat}, {"placement", placement}, {"country", countryCode}});
}
void AppsFlyerService::Log(const std::string& text) const {
  if (config_._isDebug) LogInfo("[AppsFlyer] {}", Printable(text));
}
