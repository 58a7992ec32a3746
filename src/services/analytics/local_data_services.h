#pragma once
#include "services/analytics/data_services.h"

// What stands in for the data services on a desktop. They keep their switches and state truly; what is sent
// through them ends here.

class LocalAnalyticsSdk : public IAnalyticsSdk {
 public:
  bool IsActivated() const override { return isActivated_; }
  void Activate(const Activation& activation) override;
  void SetDataSendingEnabled(bool isEnabled) override { isSending_ = isEnabled; }
  void SetUserProfileId(const std::string& userProfileId) override { userProfileId_ = userProfileId; }
  void ReportEvent(const std::string&, const std::string&) override {}
  void SendEventsBuffer() override {}
  void PauseSession() override {}
  void ResumeSession() override {}
  void ReportError(const std::string&, const std::string&, const std::string&) override {}
  void ReportUnhandledException(const std::string&) override {}

 private:
  bool isActivated_ = false, isSending_ = false;
  std::string userProfileId_;
};

class LocalAttributionSdk : public IAttributionSdk {
 public:
  bool IsInitialized() const override { return isInitialized_; }
  void Initialize(const std::string&, const std::string&) override { isInitialized_ = true; }
  void Start() override;
  bool IsStopped() const override { return isStopped_; }
  void Stop(bool isStopped) override { isStopped_ = isStopped; }
  void SetIsDebug(bool) override {}
  void SetCustomerUserId(const std::string&) override {}
  std::string DeviceId() const override { return ""; }
  void SendEvent(const std::string&, const std::map<std::string, std::string>&) override {}
  void LogAdRevenue(const AdRevenue&, const std::map<std::string, std::string>&) override {}
  void UpdateServerUninstallToken(const std::string&) override {}

 private:
  Task<> Answer();
  bool isInitialized_ = false, isStopped_ = false;
};

class LocalAppServicesSdk : public IAppServicesSdk {
 public:
  Task<std::string> CheckAndFixDependencies() override;
  bool IsReady() const override { return !isChecking_; }
  void SetConsent(const Consent& consent) override { consent_ = consent; }
  void SetAnalyticsCollectionEnabled(bool isEnabled) override { isCollecting_ = isEnabled; }
  void LogEvent(const std::string&, const AnalyticsParameters&) override {}
  void SetUserProperty(const std::string&, const std::string&) override {}
  void SetUserId(const std::string&) override {}
  Task<std::optional<std::string>> RequestInstallationId() override;
  void SetCrashReportKey(const std::string&, const std::string&) override {}
  void SetCrashReportUserId(const std::string&) override {}
  void LogException(const std::string&) override {}

 private:
  bool isChecking_ = false, isCollecting_ = false;
  Consent consent_{};
};
