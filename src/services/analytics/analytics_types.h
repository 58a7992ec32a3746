#pragma once
#include <nlohmann/json.hpp>

#include "engine/reflect/enum.h"

// The back ends by kind. Default stands for the one that gets the game's own events.
ENUM_FLAGS(AnalyticsServiceType, Default = 0, Firebase = 1, AppMetrica = 2, Facebook = 4, Appsflyer = 8, All = -1)
using AnalyticsParameters = nlohmann::ordered_json;  // an object; floats go in as ShortestDouble

struct AnalyticsEvent {
  std::string EventName;
  AnalyticsParameters Parameters;
};

// A back end that takes events.
class IAnalyticsSender {
 public:
  virtual ~IAnalyticsSender() = default;
  virtual void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters, bool sendBuffer) = 0;
  virtual void SendBuffer() {}  // whatever it still holds
  virtual void SetHasUserConsent(bool /*hasConsent*/) {}
};
class IAnalyticsImplementor : public IAnalyticsSender {
 public:
  virtual void SetUserProperty(const std::string& /*propertyName*/, const std::string& /*propertyValue*/) {}
};
