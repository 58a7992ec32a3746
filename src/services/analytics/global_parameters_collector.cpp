/*
 * Adds the game's global parameters, then writes "ab_group" last, so that it replaces an entry of
 * that name from the game.
 */
#include "services/analytics/global_parameters_collector.h"

void GlobalParametersCollector::CollectParameters(AnalyticsParameters& parameters) {
  if (!gameManager_) gameManager_ = StaticContainer::Get<IGameManager>(StaticType::GameManager);
  if (gameManager_) gameManager_->GetGlobalParameters(parameters);
  const auto tests = remoteConfigService_.AbText();
  parameters["ab_group"] = tests.empty() ? "None:Base" : tests;
}
