#pragma once
#include "services/analytics/data_services.h"

struct AppMetricaServiceConfig {
  static constexpr int DefaultSessionTimeout = 300, MinSessionTimeout = 10;  // seconds
  std::string ApiKey;
  bool IsCrashReportingEnabled = true;
  bool IsDataSendingEnabledOnStart = false;
  bool IsDebug = false;  // also tells what goes well
  bool IsLocationTrackingEnabled = false;
  int SessionTimeout = DefaultSessionTimeout;  // without the player, which ends a session
};

// The way to the analytics service. Before it is activated, events are dropped with a line in the log; the switch of
// its sending and the player's id are kept until then.
class AppMetricaService {
 public:
  explicit AppMetricaService(AppMetricaServiceConfig config);

  bool IsInitialized() const { return DataServices::analytics && DataServices::analytics->IsActivated(); }
  // The update: the game was there before the service.
  void Initialize(const std::string& userProfileId, bool isFirstActivationAsUpdate);
  void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) const;
  void SendEventsBuffer() const;
  void SetDataSendingEnabled(bool isEnabled);
  void SetUserProfileId(const std::string& userProfileId);
  void PauseSession() const;
  void ResumeSession() const;
  void ReportError(const std::string& identifier, const std::string& message, const std::string& error) const;
  void ReportUnhandledException(const std::string& exception) const;

 private:
  void Log(const std::string& text) const;
  bool IsReadyFor(const char* what) const;  // says so when it isn't
  AppMetricaServiceConfig config_;
  bool isDataSendingEnabled_;
  std::string userProfileId_;
};
