#pragma once
#include "core/singletons/singleton_component.h"
#include "core/types/collidable_types.h"
#include "engine/scene/template.h"

// The catalogue of what a match is made from.
class ContentManager : public SingletonComponent<ContentManager> {
 public:
  REFLECT(ContentManager, flyingCharactersTemplates, beatingCharactersTemplates,
          (deadFlyingCharacterTemplate, .optional = true), obstaclesTemplates)

  Node& CreateFlyingCharacter(Node& parent) const {
    return GetWorld().Instantiate(*flyingCharactersTemplates.front(), parent);
  }
  Node& CreateBeatingCharacter(Node& parent) const {
    return GetWorld().Instantiate(*beatingCharactersTemplates.front(), parent);
  }
  const Template* DeadFlyingCharacterTemplate() const { return deadFlyingCharacterTemplate.Get(); }
  // One of that kind by chance; null when there is none.
  const Template* ObstacleTemplateByType(ObstacleType type) const;
  const std::vector<Asset<Template>>& ObstaclesTemplates() const { return obstaclesTemplates; }
  std::string Problem() const;

 private:
  std::vector<Asset<Template>> flyingCharactersTemplates, beatingCharactersTemplates;  // the first one plays
  Asset<Template> deadFlyingCharacterTemplate;
  std::vector<Asset<Template>> obstaclesTemplates;
};
