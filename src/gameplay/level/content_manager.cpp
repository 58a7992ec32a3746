#include "gameplay/level/content_manager.h"

#include "core/util/collections.h"
#include "engine/platform/files.h"
#include "gameplay/flight/collidables/obstacle_general.h"

template struct Registered<ContentManager>;

std::string ContentManager::Problem() const {
  return flyingCharactersTemplates.empty() || beatingCharactersTemplates.empty() ? "a penguin and a bear are needed"
                                                                                 : "";
}

void ContentManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  for (const auto& path : Files::ListAssets("templates/road")) {
    const Asset<Template> found(path);
    const auto* obstacle = found->Root().Get<ObstacleGeneral>();
    if (obstacle && obstacle->Kind() != ObstacleType::None) obstaclesTemplates_.push_back(found);
  }
}

const Template* ContentManager::ObstacleTemplateByType(ObstacleType type) const {
  std::vector<const Template*> found;
  for (const auto& candidate : obstaclesTemplates_)
    if (candidate->Root().Get<ObstacleGeneral>()->Kind() == type) found.push_back(candidate.Get());
  return RandomObject(found);
}
