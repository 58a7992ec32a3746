#pragma once
#include "core/platform/device_info.h"
#include "services/analytics/apps_flyer_service.h"
#include "services/analytics/firebase_manager.h"

// The back ends that analytics can reach.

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
  explicit AppsFlyerAnalyticsServiceImplementor(AppsFlyerService& appsFlyer) : appsFlyer_(appsFlyer) {}
  void SetUserId(const std::string& userId) { userId_ = userId; }
  Task<> InitializeAsync() { return appsFlyer_.InitializeAsync(userId_); }
  void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters, bool) override {
    appsFlyer_.SendEvent(eventName, parameters);
  }

 private:
  AppsFlyerService& appsFlyer_;
  std::string userId_;
};

class FirebaseAnalyticsServiceImplementor : public IAnalyticsImplementor {
 public:
  Task<> Initialize() {
    co_await FirebaseManager::Initialize();
    DeviceInfo::RequestDeviceId([](const std::string& id) { FirebaseManager::SetUserId(id); });
  }
  void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters, bool) override {
    FirebaseManager::LogEvent(eventName, parameters);
  }
};
