/*
 * Instantiates Registered for ContentManager and turns an empty penguin or bear list into a
 * problem text.
 */
#include "gameplay/level/content_manager.h"

template struct Registered<ContentManager>;

std::string ContentManager::Problem() const {
  return flyingCharactersTemplates.empty() || beatingCharactersTemplates.empty() ? "a penguin and a bear are needed"
                                                                                 : "";
}
