/*
 * Turns each change of A/B group data into an "ab_group" event. Enable() subscribes to the remote
 * config and Disable() lets go of the subscription; the constructor alone listens to nothing.
 */
#pragma once
#include "services/analytics/analytics_sender_service.h"
#include "services/remote_config/remote_config_service.h"

// Tells analytics of every A/B test that begins or ends for this player.
class ABGroupEventSender : public IAnalyticsEventSender {
 public:
  ABGroupEventSender(IAnalyticsSenderService& analyticsSender, RemoteConfigService& remoteConfigService)
      : analyticsSender_(analyticsSender), remoteConfigService_(remoteConfigService) {}
  void Enable() override {
    changes_ = remoteConfigService_.abGroupDataChangedCallback.Subscribe([this](const AnalyticsParameters& data) {
      // The last argument has the player's global parameters added. The event itself asks for no
      // push, because the next line pushes the buffers.
      analyticsSender_.SendEvent("ab_group", data, false, true);
      analyticsSender_.SendBuffer();
    });
  }
  void Disable() override { changes_ = {}; }

 private:
  IAnalyticsSenderService& analyticsSender_;
  RemoteConfigService& remoteConfigService_;
  Subscription changes_;
};
