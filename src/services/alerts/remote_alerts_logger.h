#pragma once
#include <string>

struct RemoteAlertMessage;

// The lines of the alert service, written in every build.
namespace RemoteAlertsLogger {
inline bool IsEnabled = true;
void Log(const std::string& message, const RemoteAlertMessage* payload = nullptr);
void LogWarning(const std::string& message, const RemoteAlertMessage* payload = nullptr);
void LogError(const std::string& message, const RemoteAlertMessage* payload = nullptr);
}  // namespace RemoteAlertsLogger
