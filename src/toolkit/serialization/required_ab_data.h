#pragma once
#include "core/singletons/settings_singleton.h"
#include "core/util/collections.h"
#include "toolkit/serialization/known_types.h"

struct RequiredAbData {};  // the mark of a class that holds what A/B tests decide: derive it from this one

// Lists such classes in a settings asset.
struct RequiredAbDataStorage : SettingsSingleton<RequiredAbDataStorage> {
  std::vector<std::string> requiredAbDataClasses;
  REFLECT(RequiredAbDataStorage, requiredAbDataClasses)

  template <std::derived_from<RequiredAbData> T>
  void AddTestData() {
    AddExclusive(requiredAbDataClasses, KnownTypes::Name<T>());
  }
  template <std::derived_from<RequiredAbData> T>
  void RemoveTestData() {
    std::erase(requiredAbDataClasses, KnownTypes::Name<T>());
  }
  std::vector<const Type*> GetAllTestDataTypes() const {  // null for a name that means nothing any more
    std::vector<const Type*> types;
    for (const auto& name : requiredAbDataClasses) types.push_back(KnownTypes::Find(name));
    return types;
  }
};
