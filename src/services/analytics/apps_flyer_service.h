#pragma once
#include "core/singletons/settings_singleton.h"
#include "engine/scene/event.h"
#include "services/analytics/data_services.h"

struct AppsFlyerConfig : SettingsSingleton<AppsFlyerConfig> {
  std::string _appId, _devKey;
  bool _isDebug = false;  // also tells what goes well
  REFLECT(AppsFlyerConfig, _appId, _devKey, _isDebug)
};

// The way to the attribution service: starts it once, sends events, and hands on what it says about where this
// installation came from.
class AppsFlyerService {
 public:
  explicit AppsFlyerService(AppsFlyerConfig& config) : config_(config) {}
  Event<const std::string&> ConversionDataReceived, ConversionDataFailed, AppOpenAttributionReceived,
      AppOpenAttributionFailed;

  Task<> InitializeAsync(std::string customerUserId);
  std::string AppsFlyerId() const;
  const std::optional<std::string>& MediaSource() const { return mediaSource_; }  // nothing before the first answer
  void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters = {}) const;
  void LogAdRevenue(const IAttributionSdk::AdRevenue& revenue, const std::string& adUnitId, const std::string& adFormat,
                    const std::string& placement, const std::string& countryCode) const;  // of one view

 private:
  void ListenTo(IAttributionSdk& sdk);
  void OnConversionDataReceived(const std::string& conversionData);
  void Log(const std::string& text) const;

  const AppsFlyerConfig& config_;
  std::optional<std::string> mediaSource_;
  std::vector<Subscription> answers_;
};
