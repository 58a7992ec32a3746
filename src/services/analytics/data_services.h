#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/scene/event.h"
#include "engine/time/task.h"
#include "services/analytics/analytics_types.h"

// The three outside services that collect data about players, as narrow as the game uses them: behind
// IAnalyticsSdk stand the game's events, behind IAttributionSdk the question where a player came from, behind
// IAppServicesSdk events, crash reports and messages. Two kinds of callers meet here: the wrappers that start
// them and send through them, and the consent that switches them off and on. Main thread only.

class IAnalyticsSdk {
 public:
  struct Activation {
    std::string apiKey;
    bool crashReporting = true;
    bool dataSending = false;
    bool firstActivationAsUpdate = false;
    bool locationTracking = false;
    bool logs = false;
    int sessionTimeout = 300;
    std::string userProfileId;
  };
  virtual ~IAnalyticsSdk() = default;
  Event<Activation> activated;  // at the end of Activate

  virtual bool IsActivated() const = 0;
  virtual void Activate(const Activation& activation) = 0;
  virtual void SetDataSendingEnabled(bool isEnabled) = 0;
  virtual void SetUserProfileId(const std::string& userProfileId) = 0;
  virtual void ReportEvent(const std::string& eventName, const std::string& json = "") = 0;  // waits in a buffer
  virtual void SendEventsBuffer() = 0;
  virtual void PauseSession() = 0;
  virtual void ResumeSession() = 0;
  virtual void ReportError(const std::string& identifier, const std::string& message, const std::string& error) = 0;
  virtual void ReportUnhandledException(const std::string& exception) = 0;
};

class IAttributionSdk {
 public:
  struct AdRevenue {
    std::string monetizationNetwork, mediationNetwork, currencyCode;
    double revenue = 0;
  };
  virtual ~IAttributionSdk() = default;
  // Answers after the start; each carries what the service said.
  Event<std::string> conversionDataSuccess, conversionDataFail, appOpenAttribution, appOpenAttributionFailure;

  virtual bool IsInitialized() const = 0;
  virtual void Initialize(const std::string& devKey, const std::string& appId) = 0;
  virtual void Start() = 0;
  virtual bool IsStopped() const = 0;
  virtual void Stop(bool isStopped) = 0;  // false lets it run again; it takes a Start to go on
  virtual void SetIsDebug(bool isDebug) = 0;
  virtual void SetCustomerUserId(const std::string& userId) = 0;
  virtual std::string DeviceId() const = 0;  // the service's own
  virtual void SendEvent(const std::string& eventName, const std::map<std::string, std::string>& parameters) = 0;
  virtual void LogAdRevenue(const AdRevenue& revenue, const std::map<std::string, std::string>& parameters) = 0;
  virtual void UpdateServerUninstallToken(const std::string& token) = 0;
};

class IAppServicesSdk {
 public:
  struct Consent {
    bool analyticsStorage, adStorage, adUserData, adPersonalization;
    bool operator==(const Consent&) const = default;
  };
  virtual ~IAppServicesSdk() = default;
  Event<std::string> messagingTokenReceived;

  virtual Task<std::string> CheckAndFixDependencies() = 0;  // "Available", or what is wrong
  virtual bool IsReady() const = 0;                         // false while that check runs: calls may throw
  virtual void SetConsent(const Consent& consent) = 0;
  virtual void SetAnalyticsCollectionEnabled(bool isEnabled) = 0;
  virtual void LogEvent(const std::string& eventName, const AnalyticsParameters& parameters) = 0;
  virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
  virtual void SetUserId(const std::string& userId) = 0;
  virtual Task<std::optional<std::string>> RequestInstallationId() = 0;
  virtual void SetCrashReportKey(const std::string& key, const std::string& value) = 0;
  virtual void SetCrashReportUserId(const std::string& userId) = 0;
  virtual void LogException(const std::string& exception) = 0;
};

// The ones of this process. None stands for a build without that service; tests put their own here.
namespace DataServices {
extern std::unique_ptr<IAnalyticsSdk> analytics;
extern std::unique_ptr<IAttributionSdk> attribution;
extern std::unique_ptr<IAppServicesSdk> appServices;
}  // namespace DataServices
