#include "gameplay/level/content_manager.h"

#include "core/util/collections.h"
#include "gameplay/flight/collidables/obstacle_general.h"

template struct Registered<ContentManager>;

std::string ContentManager::Problem() const {
  return flyingCharactersTemplates.empty() || beatingCharactersTemplates.empty() ? "a penguin and a bear are needed"
                                                                                 : "";
}

const Template* ContentManager::ObstacleTemplateByType(ObstacleType type) const {
  std::vector<const Template*> found;
  for (const auto& candidate : obstaclesTemplates)
    if (candidate->Root().Get<ObstacleGeneral>()->Kind() == type) found.push_back(candidate.Get());
  return RandomObject(found);
}
