#pragma once
#include "core/util/static_container.h"
#include "services/analytics/analytics_sender_service.h"

class GlobalParametersCollector : public IGlobalParametersCollector {
 public:
  void CollectParameters(AnalyticsParameters& parameters) override;

 private:
  Ref<IGameManager> gameManager_;
};
