/*
 * Decides whether the running app is too old by comparing its version with a minimum and a
 * recommended one. CheckVersion reads the app's own version first, then both limits through Parse,
 * which turns to the default settings when a value is unreadable. Whatever stays unreadable ends
 * the check with OK, and each failure is reported through Alert.
 */
#include "services/remote_config/remote_config_app_version_requirement.h"

#include "engine/log.h"

namespace {
// The quotes let an empty value be told from a missing one in the alerts.
std::string Shown(const std::optional<std::string>& value) { return value ? "\"" + *value + "\"" : "<null>"; }
}  // namespace

CurrentUpdateType RemoteConfigAppVersionRequirement::CheckVersion() const {
  const auto own = AppVersion::FromText(applicationVersion);
  if (!own) {
    Alert("Failed to parse application version",
          "Received invalid application version: " + Shown(applicationVersion) + ". Version check will return OK.");
    return CurrentUpdateType::OK;
  }
  const auto minimum = Parse("minimum_supported_version", "minimum supported version", MinimumSupportedVersion);
  if (!minimum) return CurrentUpdateType::OK;
  const auto recommended = Parse("recommended_version", "recommended version", RecommendedVersion);
  if (!recommended) return CurrentUpdateType::OK;
  // Both comparisons are strict, so a version equal to a limit passes it. With minimum 1.2.0 and
  // recommended 1.5.0, 1.1.0 is Invalid, 1.3.0 is RecommendedToUpdate and 1.5.0 is OK.
  if (*own < *minimum) return CurrentUpdateType::Invalid;
  return *own < *recommended ? CurrentUpdateType::RecommendedToUpdate : CurrentUpdateType::OK;
}

std::optional<AppVersion> RemoteConfigAppVersionRequirement::Parse(const std::string& key, const std::string& name,
                                                                   const std::string& value) const {
  if (const auto version = AppVersion::FromText(value)) return version;
  const auto fallback = defaultValue ? defaultValue(key) : std::nullopt;
  const auto version = fallback ? AppVersion::FromText(*fallback) : std::nullopt;
  // Sent even when the fallback helps, so a bad config value does not go unnoticed.
  Alert("Failed to parse " + name,
        "Received invalid " + name + ": " + Shown(value) +
            (version ? ". Fallback value from default settings: " + Shown(fallback) + "."
                     : " and default value is " + Shown(fallback) + ". Version check will return OK."));
  return version;
}

void RemoteConfigAppVersionRequirement::Alert(const std::string& title, const std::string& message) const {
  // A failing alert is logged and goes no further, so it cannot keep CheckVersion from returning
  // its result.
  try {
    if (sendAlert) sendAlert(title, message);
  } catch (const std::exception& e) {
    LogError("Failed to send remote config version alert: {}", e.what());
  }
}
