#pragma once
#include <functional>
#include <nlohmann/json.hpp>

#include "core/util/static_behaviour.h"

using AnalyticsData = nlohmann::ordered_json;  // an object: parameters by name

// Events for several analytics services at once. Each service is a component with its own place in the
// StaticContainer; a scene lists in `Analytics` which of them hear what.
class IAnalytics : public IStatic {
 public:
  virtual void SendEvent(const std::string& name, AnalyticsData data) = 0;
  virtual void SendEventTo(StaticType platform, const std::string& name, bool withGlobal, AnalyticsData data) = 0;
  virtual void SendADS(const std::string& name, const AnalyticsData& data) = 0;
  virtual void SendBuffer() = 0;  // what still waits here
};

class AnalyticsBase : public StaticBehaviour<IAnalytics> {
 public:
  REFLECT(AnalyticsBase)
  StaticType Place() const override { return StaticType::Analytics; }
  void SendEvent(const std::string&, AnalyticsData) override {}
  void SendEventTo(StaticType, const std::string&, bool, AnalyticsData) override {}
  void SendADS(const std::string&, const AnalyticsData&) override {}
  void SendBuffer() override {}
};

// Hands on what it gets, with what the game tells of its player.
class Analytics : public AnalyticsBase {
 public:
  std::vector<StaticType> eventsAnalitycs{StaticType::AnalyticsAppMetrica},
      adAnalitycs{StaticType::AnalyticsFacebook, StaticType::AnalyticsFirebase};
  bool debug = false;  // logs each event
  REFLECT(Analytics, eventsAnalitycs, adAnalitycs, debug)

  void OnStart() override;
  void SendEvent(const std::string& name, AnalyticsData data) override;
  void SendEventTo(StaticType platform, const std::string& name, bool withGlobal, AnalyticsData data) override;
  void SendADS(const std::string& name, const AnalyticsData& data) override;
  void SendBuffer() override;

 private:
  using Services = std::vector<std::pair<StaticType, Ref<IAnalytics>>>;
  static Services Find(const std::vector<StaticType>& places);
  void AddGlobalParameters(AnalyticsData& data) const;

  Services eventsAnalyticsInstances_, adAnalyticsInstances_;
  Ref<IGameManager> gameManager_;
};

// A service that takes its parameters as one JSON text, and keeps events until it is told to send them.
class AppMetricaAPI : public AnalyticsBase {
 public:
  REFLECT(AppMetricaAPI)
  std::function<void(const std::string& name, const std::string& json)> reportEvent;
  std::function<void()> sendEventsBuffer;

  StaticType Place() const override { return StaticType::AnalyticsAppMetrica; }
  void SendEvent(const std::string& name, AnalyticsData data) override { reportEvent(name, data.dump()); }
  void SendBuffer() override { sendEventsBuffer(); }
};

// One that knows numbers and texts only, and all advertising under one name.
class FirebaseAPI : public AnalyticsBase {
 public:
  REFLECT(FirebaseAPI)
  std::function<void(const std::string& name, const AnalyticsData& parameters)> logEvent;

  StaticType Place() const override { return StaticType::AnalyticsFirebase; }
  void SendEvent(const std::string& name, AnalyticsData data) override { logEvent(name, Parameters(data)); }
  void SendADS(const std::string&, const AnalyticsData& data) override { logEvent("ad_impression", Parameters(data)); }

 private:
  static AnalyticsData Parameters(const AnalyticsData& data);
};
