/*
 * Supplies the parameters that go with analytics events, from the game manager and the remote
 * configuration, which must outlive the collector.
 */
#pragma once
#include "core/util/static_container.h"
#include "services/analytics/analytics_sender_service.h"
#include "services/remote_config/remote_config_service.h"

class GlobalParametersCollector : public IGlobalParametersCollector {
 public:
  explicit GlobalParametersCollector(const RemoteConfigService& remoteConfigService)
      : remoteConfigService_(remoteConfigService) {}
  void CollectParameters(AnalyticsParameters& parameters) override;

 private:
  const RemoteConfigService& remoteConfigService_;
  /* Looked up while collecting; until it is found, each call tries again. */
  Ref<IGameManager> gameManager_;
};
