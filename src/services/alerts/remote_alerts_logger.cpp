/*
 * Builds one log line from a text and an optional alert, then hands it to the engine's log at the
 * level of the function called. The public functions differ in nothing but that level.
 */
#include "services/alerts/remote_alerts_logger.h"

#include "engine/log.h"
#include "services/alerts/remote_alert_queue.h"

namespace {
void Write(LogLevel level, const std::string& message, const RemoteAlertMessage* payload) {
  // Tested on each call, so switching IsEnabled takes effect with the next line.
  if (!RemoteAlertsLogger::IsEnabled) return;
  std::string line = "[RemoteAlerts] " + message;
  if (payload) {
    // An empty text counts as blank too, since the search then also finds nothing.
    const bool isBlank = payload->message.find_first_not_of(" \t\r\n") == std::string::npos;
    line += " / Alert: " + (isBlank ? "<empty>" : '"' + payload->message + '"');
  }
  Log(level, line);
}
}  // namespace

void RemoteAlertsLogger::Log(const std::string& message, const RemoteAlertMessage* payload) {
  Write(LogLevel::Info, message, payload);
}
void RemoteAlertsLogger::LogWarning(const std::string& message, const RemoteAlertMessage* payload) {
  Write(LogLevel::Warning, message, payload);
}
void RemoteAlertsLogger::LogError(const std::string& message, const RemoteAlertMessage* payload) {
  Write(LogLevel::Error, message, payload);
}
