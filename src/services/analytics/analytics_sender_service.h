/*
 * Defines how game code reports events, and the service that does it on top of the aggregator.
 * Event senders are enabled on registration and then report through the service, while a collector
 * fills in the global parameters when an event asks for them. The service adds no queue of its
 * own: waiting for consent or for a back end happens in the aggregator.
 */
#pragma once
#include "services/analytics/analytics_aggregator.h"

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
  // Changes the parameters in place, before the aggregator's patchers see them.
  virtual void CollectParameters(AnalyticsParameters& parameters) = 0;
};

// The game's way to report events. Nothing leaves before the player has agreed.
class IAnalyticsSenderService {
 public:
  virtual ~IAnalyticsSenderService() = default;
  // False can also mean that the player hasn't answered yet; IsUserConsentResolved() tells the two
  // apart.
  virtual bool HasUserConsent() const = 0;
  virtual bool IsUserConsentResolved() const = 0;  // the loading steps wait for it
  virtual void SendEvent(const std::string& eventName, AnalyticsParameters parameters, bool sendBuffer,
                         bool collectGlobalParameters) = 0;
  virtual void AddImplementor(AnalyticsServiceType type, IAnalyticsImplementor& implementor) = 0;
  // Reaches the implementors added so far; it isn't repeated for those added later.
  virtual void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) = 0;
  virtual void Register(IAnalyticsEventSender& eventSender) = 0;  // enables it, once
  virtual void SendBuffer() = 0;
  virtual void ResolveUserConsent(bool hasConsent) = 0;
};

// Holds references and plain pointers and owns none of them, so the aggregator, the collector, the
// implementors and the event senders must outlive their use here.
class AnalyticsSenderService : public IAnalyticsSenderService {
 public:
  AnalyticsSenderService(AnalyticsAggregator& analyticsAggregator,
                         IGlobalParametersCollector& globalParametersCollector)
      : analyticsAggregator_(analyticsAggregator), globalParametersCollector_(globalParametersCollector) {}
  bool HasUserConsent() const override { return hasUserConsent_; }
  bool IsUserConsentResolved() const override { return isUserConsentResolved_; }
  void SendEvent(const std::string& eventName, AnalyticsParameters parameters, bool sendBuffer,
                 bool collectGlobalParameters) override;
  void AddImplementor(AnalyticsServiceType type, IAnalyticsImplementor& implementor) override;
  void SetUserProperty(const std::string& propertyName, const std::string& propertyValue) override;
  void Register(IAnalyticsEventSender& eventSender) override;
  void SendBuffer() override { analyticsAggregator_.SendBuffer(); }
  void ResolveUserConsent(bool hasConsent) override;

 private:
  AnalyticsAggregator& analyticsAggregator_;
  IGlobalParametersCollector& globalParametersCollector_;
  std::vector<IAnalyticsImplementor*> implementors_;  // in order of registration
  // A set, so that registering a sender again doesn't enable it a second time.
  std::set<IAnalyticsEventSender*> eventSenders_;
  bool hasUserConsent_ = false, isUserConsentResolved_ = false;
};
