/*
 * Sends each milestone as a "technical" event and has the buffer sent right after it, instead of
 * leaving it for later events.
 */
#include "app/loader/technical_analytics.h"

#include "app/loader/game_loading_service.h"
#include "engine/scene/services.h"
#include "services/analytics/analytics_sender_service.h"

template struct Registered<TechnicalAnalyticsStep>;

void TechnicalAnalyticsSender::SendTechnicalEvent(const std::string& eventName, int stepIndex, bool /*firstLaunch*/) {
  AnalyticsParameters parameters{{"eventName", eventName}, {"stepIndex", std::to_string(stepIndex)}};
  analyticsSender_.SendEvent("technical", std::move(parameters), false, false);
  analyticsSender_.SendBuffer();
}

void TechnicalAnalyticsStep::Construct(Services& services) { analytics_ = &services.Get<ITechnicalAnalytics>(); }

Task<> TechnicalAnalyticsStep::LoadStepInternal() {
  // The counter is static and rises after use: the first milestone sends 0, the next 1, whichever
  // step object reaches it.
  analytics_->SendTechnicalEvent(eventName, stepIndex_++, GameLoadingService::FirstLaunch);
  co_return;
}
