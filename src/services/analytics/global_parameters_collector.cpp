#include "services/analytics/global_parameters_collector.h"

void GlobalParametersCollector::CollectParameters(AnalyticsParameters& parameters) {
  if (!gameManager_) gameManager_ = StaticContainer::Get<IGameManager>(StaticType::GameManager);
  if (gameManager_) gameManager_->GetGlobalParameters(parameters);
  parameters["ab_group"] = "None:Base";
}
