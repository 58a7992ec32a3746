/*
 * Holds the character templates of a match and instantiates the first penguin or bear under a
 * given parent node. Both create methods take the front of their list, so neither may be empty,
 * which is what Problem reports.
 */
#pragma once
#include "core/singletons/singleton_component.h"
#include "engine/scene/template.h"

// Who plays in a match.
class ContentManager : public SingletonComponent<ContentManager> {
 public:
  REFLECT(ContentManager, flyingCharactersTemplates, beatingCharactersTemplates,
          (deadFlyingCharacterTemplate, .optional = true))

  Node& CreateFlyingCharacter(Node& parent) const {
    return GetWorld().Instantiate(*flyingCharactersTemplates.front(), parent);
  }
  Node& CreateBeatingCharacter(Node& parent) const {
    return GetWorld().Instantiate(*beatingCharactersTemplates.front(), parent);
  }
  // The asset is optional, so callers check the pointer for null.
  const Template* DeadFlyingCharacterTemplate() const { return deadFlyingCharacterTemplate.Get(); }
  std::string Problem() const;

 private:
  std::vector<Asset<Template>> flyingCharactersTemplates, beatingCharactersTemplates;  // the first one plays
  Asset<Template> deadFlyingCharacterTemplate;
};
