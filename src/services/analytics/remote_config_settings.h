#pragma once
#include <map>
#include <string>

#include "engine/reflect/reflect.h"

// The default of every remote value, by key. A key without one never reaches the game.
struct RemoteConfigSettings {
  std::map<std::string, std::string> stringValues;  // also lists and objects, as JSON
  std::map<std::string, int> intValues;             // also enumerations
  std::map<std::string, float> floatValues;
  std::map<std::string, bool> boolValues;
  REFLECT(RemoteConfigSettings, stringValues, intValues, floatValues, boolValues)
};
