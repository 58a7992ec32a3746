#pragma once
#include "core/util/outside_service.h"
#include "engine/log.h"
#include "services/analytics/analytics_sender_service.h"

// The back ends that analytics can reach. On a desktop none of them exists: what is sent to them ends here.

class AppMetricaServiceImplementor : public IAnalyticsImplementor {
 public:
  void SetUserId(const std::string& userId) { userId_ = userId; }
  void Initialize(const std::string& userId) { SetUserId(userId); }
  void SendEvent(const std::string& /*eventName*/, const AnalyticsParameters&, bool) override {}

 private:
  std::string userId_;
};

class AppsFlyerAnalyticsServiceImplementor : public IAnalyticsImplementor {
 public:
  std::string deviceId;
  void SetUserId(const std::string& userId) { userId_ = userId; }
  Task<> InitializeAsync() {
    if (!co_await Outside::Ask(OutsideService::Attribution)) LogWarning("[AppsFlyer] The service refuses to start.");
  }
  void SendEvent(const std::string& /*eventName*/, const AnalyticsParameters&, bool) override {}

 private:
  std::string userId_;
};

class FirebaseAnalyticsServiceImplementor : public IAnalyticsImplementor {
 public:
  Task<> Initialize() {
    if (!co_await Outside::Ask(OutsideService::AppServices)) LogWarning("[Firebase] The service refuses to start.");
  }
  void SendEvent(const std::string& /*eventName*/, const AnalyticsParameters&, bool) override {}
};
