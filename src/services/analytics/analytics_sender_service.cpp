#include "services/analytics/analytics_sender_service.h"

void AnalyticsSenderService::SendEvent(const std::string& eventName, AnalyticsParameters parameters, bool sendBuffer,
                                       bool collectGlobalParameters) {
  if (isUserConsentResolved_ && !hasUserConsent_) return;
  if (collectGlobalParameters) globalParametersCollector_.CollectParameters(parameters);
  buffer_.push_back({eventName, std::move(parameters)});
  if (sendBuffer) SendBuffer();
}
void AnalyticsSenderService::AddImplementor(AnalyticsServiceType type, IAnalyticsImplementor& implementor) {
  if (type == AnalyticsServiceType::AppMetrica) implementor_ = &implementor;
}
void AnalyticsSenderService::Register(IAnalyticsEventSender& eventSender) {
  if (eventSenders_.insert(&eventSender).second) eventSender.Enable();
}
void AnalyticsSenderService::SendBuffer() {
  if (!hasUserConsent_ || !implementor_) return;
  for (const auto& [name, parameters] : std::exchange(buffer_, {})) implementor_->SendEvent(name, parameters, false);
  implementor_->SendBuffer();
}
void AnalyticsSenderService::ResolveUserConsent(bool hasConsent) {
  hasUserConsent_ = hasConsent;
  isUserConsentResolved_ = true;
  if (!hasConsent) buffer_.clear();
}
