#pragma once
#include "services/analytics/analytics_aggregator.h"

// Hands the player's answer on consent, and each later one, to the aggregator.
class UserConsentManagerIntegration {
 public:
  explicit UserConsentManagerIntegration(AnalyticsAggregator& aggregator);
  ~UserConsentManagerIntegration();
  UserConsentManagerIntegration(const UserConsentManagerIntegration&) = delete;

 private:
  void OnFlowFinished();
  void OnConsentChanged(bool hasConsent);
  void SendToggleEvent(bool hasConsent);
  void AddPatchedParameters(AnalyticsParameters& parameters) const;

  AnalyticsAggregator& aggregator_;
  bool isRevoked_;
  Subscription flowFinished_, consentChanged_;
  int toggleParameters_;
};

// The attribution service was once stopped by the game itself: the consent manager takes that over, once.
namespace AppsFlyerConsentStopMigration {
void Migrate();
}
