#pragma once
#include <nlohmann/json.hpp>
#include <set>
#include <vector>

#include "engine/reflect/enum.h"

ENUM_FLAGS(AnalyticsServiceType, Default = 0, Firebase = 1, AppMetrica = 2, Facebook = 4, Appsflyer = 8, All = -1)
using AnalyticsParameters = nlohmann::ordered_json;  // an object: texts, numbers, truth values, lists of texts

// A back end that takes events.
class IAnalyticsImplementor {
 public:
  virtual ~IAnalyticsImplementor() = default;
  virtual void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters, bool sendBuffer) = 0;
  virtual void SendBuffer() {}
};

// Reports something by itself while it is enabled.
class IAnalyticsEventSender {
 public:
  virtual ~IAnalyticsEventSender() = default;
  virtual void Enable() = 0;
  virtual void Disable() = 0;
};

// Adds what every event tells of the player.
class IGlobalParametersCollector {
 public:
  virtual ~IGlobalParametersCollector() = default;
  virtual void CollectParameters(AnalyticsParameters& parameters) = 0;
};

// The game's way to report events. Nothing leaves before the player has agreed.
class IAnalyticsSenderService {
 public:
  virtual ~IAnalyticsSenderService() = default;
  virtual bool HasUserConsent() const = 0;
  virtual bool IsUserConsentResolved() const = 0;
  virtual void SendEvent(const std::string& eventName, AnalyticsParameters parameters, bool sendBuffer,
                         bool collectGlobalParameters) = 0;
  virtual void AddImplementor(AnalyticsServiceType type, IAnalyticsImplementor& implementor) = 0;
  virtual void Register(IAnalyticsEventSender& eventSender) = 0;  // enables it, once
  virtual void SendBuffer() = 0;
  virtual void ResolveUserConsent(bool hasConsent) = 0;
};

class AnalyticsSenderService : public IAnalyticsSenderService {
 public:
  explicit AnalyticsSenderService(IGlobalParametersCollector& globalParametersCollector)
      : globalParametersCollector_(globalParametersCollector) {}
  bool HasUserConsent() const override { return hasUserConsent_; }
  bool IsUserConsentResolved() const override { return isUserConsentResolved_; }
  void SendEvent(const std::string& eventName, AnalyticsParameters parameters, bool sendBuffer,
                 bool collectGlobalParameters) override;
  void AddImplementor(AnalyticsServiceType type, IAnalyticsImplementor& implementor) override;
  void Register(IAnalyticsEventSender& eventSender) override;
  void SendBuffer() override;
  void ResolveUserConsent(bool hasConsent) override;

 private:
  struct Event {
    std::string name;
    AnalyticsParameters parameters;
  };
  IGlobalParametersCollector& globalParametersCollector_;
  IAnalyticsImplementor* implementor_ = nullptr;  // events of the game go to the analytics back end alone
  std::vector<Event> buffer_;
  std::set<IAnalyticsEventSender*> eventSenders_;
  bool hasUserConsent_ = false, isUserConsentResolved_ = false;
};
