#pragma once
#include <functional>
#include <optional>

#include "core/platform/build_version.h"
#include "core/util/app_version.h"
#include "engine/reflect/enum.h"
#include "engine/reflect/reflect.h"

ENUM(CurrentUpdateType, OK = 0, RecommendedToUpdate = 1, Invalid = 2)

// Tells a game that has grown too old. What can't be read raises an alert and never stops a player.
class RemoteConfigAppVersionRequirement {
 public:
  REFLECT(RemoteConfigAppVersionRequirement, (RecommendedVersion, .remote = "recommended_version"),
          (MinimumSupportedVersion, .remote = "minimum_supported_version"))
  std::string RecommendedVersion, MinimumSupportedVersion;

  std::string applicationVersion = kBuildVersion;
  std::function<std::optional<std::string>(const std::string& key)> defaultValue;
  std::function<void(const std::string& title, const std::string& message)> sendAlert;

  CurrentUpdateType CheckVersion() const;

 private:
  std::optional<AppVersion> Parse(const std::string& key, const std::string& name, const std::string& value) const;
  void Alert(const std::string& title, const std::string& message) const;
};
