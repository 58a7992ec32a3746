/*
 * Stands in for the analytics, attribution and app services SDKs by feeding an EventUplink from
 * each of them. Each object has its own uplink, so the user and the permission to send must be
 * given to each one separately. Events that arrive before sending is allowed are dropped by the
 * uplink, which makes the order of the calls matter: permission first, then events. Operations
 * with an empty body have no effect here.
 */
#pragma once
#include "services/analytics/data_services.h"
#include "services/analytics/event_uplink.h"

// The data services of the desktop: one server of ours stands behind all three. They do what the game uses of them;
// the rest is answered here.

class LocalAnalyticsSdk : public IAnalyticsSdk {
 public:
  bool IsActivated() const override { return isActivated_; }
  void Activate(const Activation& activation) override;
  // Works without Activate() too; the uplink doesn't look at isActivated_.
  void SetDataSendingEnabled(bool isEnabled) override { uplink_.SetSending(isEnabled); }
  void SetUserProfileId(const std::string& userProfileId) override { uplink_.SetUser(userProfileId); }
  void ReportEvent(const std::string& eventName, const std::string& json) override;
  void SendEventsBuffer() override { uplink_.Send(); }
  void PauseSession() override {}
  void ResumeSession() override {}
  void ReportError(const std::string&, const std::string&, const std::string&) override {}
  void ReportUnhandledException(const std::string&) override {}

 private:
  bool isActivated_ = false;
  EventUplink uplink_{"analytics"};
};

class LocalAttributionSdk : public IAttributionSdk {
 public:
  bool IsInitialized() const override { return isInitialized_; }
  // Ignores both arguments and sends nothing. Only Start() opens the uplink and asks for the
  // attribution.
  void Initialize(const std::string&, const std::string&) override { isInitialized_ = true; }
  void Start() override;
  bool IsStopped() const override { return isStopped_; }
  void Stop(bool isStopped) override;
  void SetIsDebug(bool) override {}
  void SetCustomerUserId(const std::string& userId) override { uplink_.SetUser(userId); }
  // Callers must be ready for an empty id, which is the only answer here.
  std::string DeviceId() const override { return ""; }
  void SendEvent(const std::string& eventName, const std::map<std::string, std::string>& parameters) override;
  void LogAdRevenue(const AdRevenue& revenue, const std::map<std::string, std::string>& parameters) override;
  void UpdateServerUninstallToken(const std::string&) override {}

 private:
  Task<> AskWhereFrom();
  // isStopped_ begins as false, so Start() sends unless Stop(true) came before it. A Stop(true)
  // given early is remembered and keeps Start() silent.
  bool isInitialized_ = false, isStopped_ = false;
  EventUplink uplink_{"attribution"};
};

class LocalAppServicesSdk : public IAppServicesSdk {
 public:
  Task<std::string> CheckAndFixDependencies() override;
  // False only while CheckAndFixDependencies() waits. It is true before the first check as well,
  // and after one that found the service unavailable.
  bool IsReady() const override { return !isChecking_; }
  void SetConsent(const Consent&) override {}
  void SetAnalyticsCollectionEnabled(bool isEnabled) override { uplink_.SetSending(isEnabled); }
  void LogEvent(const std::string& eventName, const AnalyticsParameters& parameters) override {
    // Add comes first, so that the Send below already takes this event along.
    uplink_.Add(eventName, parameters);
    uplink_.Send();  // they are few, and after one of them the player may end the game
  }
  void SetUserProperty(const std::string& name, const std::string& value) override { uplink_.SetProperty(name, value); }
  void SetUserId(const std::string& userId) override { uplink_.SetUser(userId); }
  Task<std::optional<std::string>> RequestInstallationId() override;
  void SetCrashReportKey(const std::string&, const std::string&) override {}
  void SetCrashReportUserId(const std::string&) override {}
  void LogException(const std::string&) override {}

 private:
  bool isChecking_ = false;
  EventUplink uplink_{"app services"};
};
