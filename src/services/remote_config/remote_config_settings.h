#pragma once
#include <map>
#include <string>

#include "engine/reflect/enum.h"
#include "engine/reflect/reflect.h"

ENUM_FLAGS(ValidationType, None = 0, Bind = 1, UpdateConfigs = 2)

struct StringTable {
  std::string key, value;
  REFLECT(StringTable, key, value)
};
struct ForceUpdateSettings {
  StringTable recommendedVersion, minimumSupportedVersion;
  REFLECT(ForceUpdateSettings, recommendedVersion, minimumSupportedVersion)
};
// What the event of an A/B test calls its parameters.
struct AbGroupEventSettings {
  std::string action = "action", abGroupName = "ab_group_name", abGroupGlobal = "ab_group_global";
  REFLECT(AbGroupEventSettings, action, abGroupName, abGroupGlobal)
};

// Where remote values come from, how they are checked, and the default of each by key. A key without a
// default never reaches the game.
struct RemoteConfigSettings {
  std::string sourceAddress;  // a URL that answers {"key": "text", …}; empty: no remote values
  ForceUpdateSettings updateSettings{{"recommended_version", ""}, {"minimum_supported_version", ""}};
  bool enableLogs = false;
  bool useDefaultValues = false;  // whatever a server says
  ValidationType validationType = ValidationType::Bind;
  AbGroupEventSettings abGroupEventParams;
  std::map<std::string, std::string> stringValues;  // also lists and objects, as JSON
  std::map<std::string, int> intValues;             // also enumerations
  std::map<std::string, float> floatValues;
  std::map<std::string, bool> boolValues;
  REFLECT(RemoteConfigSettings, sourceAddress, updateSettings, enableLogs, useDefaultValues, validationType,
          abGroupEventParams, stringValues, intValues, floatValues, boolValues)
};
