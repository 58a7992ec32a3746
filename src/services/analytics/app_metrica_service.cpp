/*
 * Wraps the platform's AppMetrica client and guards it against calls before activation. The
 * profile id and the data-sending switch may be set early: they are remembered and handed over by
 * Initialize(). Events, errors and session calls are not kept; before activation they are skipped
 * with a log line.
 */
#include "services/analytics/app_metrica_service.h"

#include "engine/log.h"

AppMetricaService::AppMetricaService(AppMetricaServiceConfig config)
    : config_(std::move(config)), isDataSendingEnabled_(config_.IsDataSendingEnabledOnStart) {
  // Raises a too short timeout to the minimum; longer ones stay as they are.
  config_.SessionTimeout = std::max(config_.SessionTimeout, AppMetricaServiceConfig::MinSessionTimeout);
}

void AppMetricaService::Initialize(const std::string& userProfileId, bool isFirstActivationAsUpdate) {
  if (IsInitialized()) return LogWarning("[AppMetrica] Already initialized");
  // Without a client there is nothing to activate, and the call ends without a log line.
  if (!DataServices::analytics) return;
  if (config_.ApiKey.empty()) return LogError("[AppMetrica] API key is not set in AppMetricaServiceConfig");
  // An empty id keeps the one given earlier through SetUserProfileId().
  if (!userProfileId.empty()) userProfileId_ = userProfileId;
  Log("Init start");
  DataServices::analytics->Activate({.apiKey = config_.ApiKey,
                                     .crashReporting = config_.IsCrashReportingEnabled,
                                     .dataSending = isDataSendingEnabled_,
                                     .firstActivationAsUpdate = isFirstActivationAsUpdate,
                                     .locationTracking = config_.IsLocationTrackingEnabled,
                                     .logs = config_.IsDebug,
                                     .sessionTimeout = config_.SessionTimeout,
                                     .userProfileId = userProfileId_});
  Log(fmt::format("Init complete, data sending enabled: {}", isDataSendingEnabled_ ? "True" : "False"));
}

void AppMetricaService::SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) const {
  if (!IsInitialized())
    return LogWarning("[AppMetrica] Event {} is skipped: the service is not initialized", eventName);
  // Text that isn't valid UTF-8 gets replacement characters; the default handler of dump() would
  // throw instead.
  const auto json = parameters.dump(-1, ' ', false, AnalyticsParameters::error_handler_t::replace);
  // No parameters are reported as an empty string, not as "{}" or "null".
  DataServices::analytics->ReportEvent(eventName, parameters.empty() ? "" : json);
}
void AppMetricaService::SetDataSendingEnabled(bool isEnabled) {
  // Stored in either case, since Activate() reads it when the service starts later.
  isDataSendingEnabled_ = isEnabled;
  Log(fmt::format("Data sending enabled: {}{}", isEnabled ? "True" : "False",
                  IsInitialized() ? "" : ", will be applied on initialization"));
  if (IsInitialized()) DataServices::analytics->SetDataSendingEnabled(isEnabled);
}
void AppMetricaService::SetUserProfileId(const std::string& userProfileId) {
  userProfileId_ = userProfileId;
  Log(fmt::format("User profile ID: {}{}", userProfileId,
                  IsInitialized() ? "" : ", will be applied on initialization"));
  if (IsInitialized()) DataServices::analytics->SetUserProfileId(userProfileId);
}

void AppMetricaService::SendEventsBuffer() const {
  if (IsReadyFor("Sending the events buffer")) DataServices::analytics->SendEventsBuffer();
}
void AppMetricaService::PauseSession() const {
  if (IsReadyFor("Pausing the session")) DataServices::analytics->PauseSession();
}
void AppMetricaService::ResumeSession() const {
  if (IsReadyFor("Resuming the session")) DataServices::analytics->ResumeSession();
}
// A skipped error is logged as a warning even without IsDebug, but with its identifier alone: the
// message and the error text are not written.
void AppMetricaService::ReportError(const std::string& identifier, const std::string& message,
                                    const std::string& error) const {
  if (IsInitialized()) return DataServices::analytics->ReportError(identifier, message, error);
  LogWarning("[AppMetrica] Error {} is skipped: the service is not initialized", identifier);
}
void AppMetricaService::ReportUnhandledException(const std::string& exception) const {
  if (IsInitialized()) return DataServices::analytics->ReportUnhandledException(exception);
  LogWarning("[AppMetrica] Unhandled exception is skipped: the service is not initialized");
}

// Shared guard of the buffer and session calls. Its note goes through Log(), so a skipped call
// leaves no trace unless IsDebug is set.
bool AppMetricaService::IsReadyFor(const char* what) const {
  if (!IsInitialized()) Log(fmt::format("{} is skipped: the service is not initialized", what));
  return IsInitialized();
}
// For progress notes only; warnings and errors bypass it and don't depend on IsDebug.
void AppMetricaService::Log(const std::string& text) const {
  if (config_.IsDebug) LogInfo("[AppMetrica] {}", text);
}
