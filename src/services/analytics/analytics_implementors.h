/*
 * Adapts three analytics services to the interface the aggregator talks to. Events pass straight
 * through, and the flag asking for an immediate push is ignored by all three. Each has its own
 * start-up call, which is not part of the interface and has to be made separately.
 */
#pragma once
#include "core/platform/device_info.h"
#include "core/prefs/custom_prefs.h"
#include "services/analytics/app_metrica_service.h"
#include "services/analytics/apps_flyer_service.h"
#include "services/analytics/firebase_manager.h"

// The back ends that analytics can reach.

class AppMetricaServiceImplementor : public IAnalyticsImplementor {
 public:
  explicit AppMetricaServiceImplementor(AppMetricaService& appMetrica) : appMetrica_(appMetrica) {}
  void SetUserId(const std::string& userId) { appMetrica_.SetUserProfileId(userId); }
  void Initialize(const std::string& userId) {
    // A player who has already finished a first launch is activated as an update, so that
    // AppMetrica doesn't count a new install.
    appMetrica_.Initialize(userId, CustomPrefs::GetBool("first_launch_complete"));
  }
  void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters, bool) override {
    appMetrica_.SendEvent(eventName, parameters);
  }
  // The only one of the three that pushes a buffer; the others inherit the empty default.
  void SendBuffer() override { appMetrica_.SendEventsBuffer(); }

 private:
  AppMetricaService& appMetrica_;
};

class AppsFlyerAnalyticsServiceImplementor : public IAnalyticsImplementor {
 public:
  explicit AppsFlyerAnalyticsServiceImplementor(AppsFlyerService& appsFlyer) : appsFlyer_(appsFlyer) {}
  // Only stored here. It has to be set before InitializeAsync(), which passes it on; a later
  // change doesn't reach the service by itself.
  void SetUserId(const std::string& userId) { userId_ = userId; }
  Task<> InitializeAsync() { return appsFlyer_.InitializeAsync(userId_); }
  void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters, bool) override {
    appsFlyer_.SendEvent(eventName, parameters);
  }

 private:
  AppsFlyerService& appsFlyer_;
  std::string userId_;
};

// Its collection is switched together with that of the other data services.
class FirebaseAnalyticsServiceImplementor : public IAnalyticsImplementor {
 public:
  Task<> Initialize() {
    co_await FirebaseManager::Initialize();
    // Asked for after the initialization has finished, since the callback hands the id to
    // Firebase. It captures nothing, so it doesn't depend on this object's lifetime.
    DeviceInfo::RequestDeviceId([](const std::string& id) { FirebaseManager::SetUserId(id); });
  }
  void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters, bool) override {
    FirebaseManager::LogEvent(eventName, parameters);
  }
  void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) override {
    FirebaseManager::SetUserProperty(propertyName, propertyValue);
  }
};
