/*
 * Passes the game's events to the aggregator, adding global parameters on request, and keeps the
 * lists of implementors and event senders.
 */
#include "services/analytics/analytics_sender_service.h"

void AnalyticsSenderService::SendEvent(const std::string& eventName, AnalyticsParameters parameters, bool sendBuffer,
                                       bool collectGlobalParameters) {
  // The collector writes into the parameters, so it must run before they are moved away.
  if (collectGlobalParameters) globalParametersCollector_.CollectParameters(parameters);
  analyticsAggregator_.SendEvent(eventName, std::move(parameters), sendBuffer);
}
void AnalyticsSenderService::AddImplementor(AnalyticsServiceType type, IAnalyticsImplementor& implementor) {
  analyticsAggregator_.AddService(type, implementor);
  // An implementor may serve several types but is listed once, so that it gets each user property
  // once.
  if (std::ranges::find(implementors_, &implementor) == implementors_.end()) implementors_.push_back(&implementor);
}
void AnalyticsSenderService::SetUserProperty(const std::string& propertyName, const std::string& propertyValue) {
  for (auto* implementor : implementors_) implementor->SetUserProperty(propertyName, propertyValue);
}
void AnalyticsSenderService::Register(IAnalyticsEventSender& eventSender) {
  if (eventSenders_.insert(&eventSender).second) eventSender.Enable();
}
// Records the answer for this service's own getters. The aggregator holds its own, set through its
// SetHasUserConsent().
void AnalyticsSenderService::ResolveUserConsent(bool hasConsent) {
  hasUserConsent_ = hasConsent;
  isUserConsentResolved_ = true;
}
