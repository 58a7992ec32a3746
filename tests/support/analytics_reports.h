#pragma once
#include "services/analytics/analytics_sender_service.h"

// Takes every event of the game and keeps it as a text: its name, then its parameters.
class Reports : public IAnalyticsSenderService {
 public:
  bool HasUserConsent() const override { return true; }
  bool IsUserConsentResolved() const override { return true; }
  void SendEvent(const std::string& name, AnalyticsParameters parameters, bool, bool) override {
    sent.push_back(name + parameters.dump());
  }
  void AddImplementor(AnalyticsServiceType, IAnalyticsImplementor&) override {}
  void SetUserProperty(const std::string&, const std::string&) override {}
  void Register(IAnalyticsEventSender&) override {}
  void SendBuffer() override {}
  void ResolveUserConsent(bool) override {}
  std::vector<std::string> sent;
};
