#pragma once
#include <string>

#include "core/platform/platform_info.h"
#include "core/singletons/settings_singleton.h"

// Who the application is in each store, and by that to the outside.
struct TargetSettings : SettingsSingleton<TargetSettings> {
  struct PlatformSettings {
    std::string applicationIdentifier, applicationName, applicationCompany, engineProjectId, versionName;
    REFLECT(PlatformSettings, applicationIdentifier, applicationName, applicationCompany, engineProjectId, versionName)
  };
  PlatformSettings iosSettings, androidSettings, amazonSettings, huaweiSettings;
  REFLECT(TargetSettings, iosSettings, androidSettings, amazonSettings, huaweiSettings)

  const PlatformSettings& Settings(AndroidTarget store) const;  // throws for a store without a block
  const PlatformSettings& Settings() const { return Settings(PlatformInfo::AndroidTarget); }

  static const std::string& ApplicationIdentifier() { return Instance().Settings().applicationIdentifier; }
  static const std::string& ApplicationName() { return Instance().Settings().applicationName; }
  static const std::string& ApplicationCompany() { return Instance().Settings().applicationCompany; }
  static const std::string& EngineProjectId() { return Instance().Settings().engineProjectId; }
  static const std::string& VersionName() { return Instance().Settings().versionName; }
};
