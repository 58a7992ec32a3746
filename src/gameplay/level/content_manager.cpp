#include "gameplay/level/content_manager.h"

#include "core/util/collections.h"
#include "gameplay/flight/collidables/obstacle_general.h"

template struct Registered<ContentManager>;

std::string ContentManager::Problem() const {
  if (flyingCharactersTemplates.empty() || beatingCharactersTemplates.empty()) return "a penguin and a bear are needed";
  for (const auto& candidate : obstaclesTemplates) {
    const auto* obstacle = candidate ? candidate->Root().Get<ObstacleGeneral>() : nullptr;
    if (candidate && (!obstacle || obstacle->Kind() == ObstacleType::None))
      return candidate.Path() + " is no obstacle, or has no obstacleType";
  }
  return "";
}

const Template* ContentManager::ObstacleTemplateByType(ObstacleType type) const {
  std::vector<const Template*> found;
  for (const auto& candidate : obstaclesTemplates)
    if (candidate->Root().Get<ObstacleGeneral>()->Kind() == type) found.push_back(candidate.Get());
  return RandomObject(found);
}
