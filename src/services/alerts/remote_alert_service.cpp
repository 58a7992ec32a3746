/*
 * Queues alerts and sends them one at a time until none is left. Alert() filters by build type,
 * enqueues and wakes the loop; each round of the loop takes the head, tries the gRPC channel and,
 * if that refuses, goes on to SendWebRequest(). An alert stays at the head while it is retried, so
 * those behind it wait. The loop removes it once it is delivered, or once the web answer shows
 * that trying again is pointless.
 */
#include "services/alerts/remote_alert_service.h"

#include <hc/app_alert.grpc.pb.h>

#include "core/logging/build_info.h"
#include "core/platform/network_reachability_handler.h"
#include "engine/platform/web.h"
#include "services/alerts/remote_alerts_logger.h"
#include "services/analytics/analytics_aggregator.h"
#include "services/remote_config/remote_config_service.h"

template struct RegisteredSettings<RemoteAlertSettings>;

namespace {
constexpr int kMaxAlertQueueSize = 100;
constexpr double kNoInternetRetryDelay = 4, kRetryDelay = 1, kWebTimeout = 30;

bool Contains(const std::string& text, const char* part) { return text.find(part) != std::string::npos; }
// Looks for the same word in a gRPC error message and in a web response body; a hit means the
// alert is to be tried again.
bool IsThrottled(const std::string& error) { return Contains(error, "THROTTLE"); }

meta::hc::DtoConsumeAppAlert::Request RequestOf(const RemoteAlertMessage& message) {
  meta::hc::DtoConsumeAppAlert::Request request;
  request.set_application_name(message.applicationName);
  request.set_platform(message.platform);
  request.set_application_version(message.applicationVersion);
  request.set_message(message.message);
  request.set_additional_info(message.additionalInfo);
  return request;
}
}  // namespace

RemoteAlertService::RemoteAlertService(GrpcServicesProvider& services, AnalyticsAggregator& analytics,
                                       const RemoteAlertOptions& options)
    : AlertsPolicy(options.alertsPolicy),
      services_(services),
      analytics_(analytics),
      profile_(options.profile),
      queue_(options.persistentQueuePrefsKey, kMaxAlertQueueSize, options.usePersistentQueue) {
  if (options.registerAsInstance) {
    instance_ = this;
    remoteValueAlerts_ =
        RemoteConfigService::alerted.Subscribe([this](const std::string& title, const std::string& details) {
          Alert({.message = title, .additionalInfo = details});
        });
  }
  // Loading comes first because StartRemoteAlertLoop() does nothing while the queue has no head.
  queue_.LoadSavedMessages();
  StartRemoteAlertLoop();
  RemoteAlertsLogger::Log(fmt::format("Service initialized. Profile: {}.", NameOf(profile_)));
}
RemoteAlertService::~RemoteAlertService() {
  // A service built later may have taken over instance_, and its pointer must stay.
  if (instance_ == this) instance_ = nullptr;
}

DebugAlertsPolicy RemoteAlertService::GetBuildType() {
  return BuildInfo::IsDebugBuild ? DebugAlertsPolicy::DebugBuild : DebugAlertsPolicy::Release;
}
std::string RemoteAlertService::HttpsEndpoint() const {
  const auto& settings = RemoteAlertSettings::Instance();
  const auto& host = profile_ == AlertServiceProfile::Release ? settings.releaseHost : settings.developHost;
  return host.empty() ? "" : host + "/meta.hc.AppAlertService/ConsumeAppAlert";
}

void RemoteAlertService::Alert(const RemoteAlertMessage& message) {
  // With the default policy Release (1), a debug build (2) shares no flag, so its alerts are
  // logged but not queued.
  if (!Has(AlertsPolicy, GetBuildType()))
    return RemoteAlertsLogger::LogWarning(
        fmt::format("Alert skipped. Current build type {} is not allowed by policy {}.", NameOf(GetBuildType()),
                    NameOf(AlertsPolicy)),
        &message);
  if (queue_.TryEnqueue(message)) StartRemoteAlertLoop();
}

// ---- delivery ----
void RemoteAlertService::StartRemoteAlertLoop() {
  const bool isRunning = loop_ && !loop_->Done();
  const bool hasAddress = services_.Channel() || !HttpsEndpoint().empty();
  // emplace() destroys the previous task, so it must wait until that one is done. A running loop
  // finds new alerts by itself. Without a channel or a host the alerts stay queued until a later
  // call.
  if (!isRunning && hasAddress && queue_.Head()) loop_.emplace(RunRemoteAlertLoop());
}
Task<> RemoteAlertService::RunRemoteAlertLoop() {
  while (queue_.Head()) {
    co_await TrySendAlert();
    co_await NextFrame();
  }
}

Task<> RemoteAlertService::TrySendAlert() {
  // The shared pointer keeps the alert alive across the waits below, even if the queue is cleared
  // meanwhile.
  const auto message = queue_.Head();
  if (!NetworkReachabilityHandler::IsOnline()) {
    co_await UnscaledDelay(kNoInternetRetryDelay);
    co_return;
  }
  const auto reply = co_await services_.Call<meta::hc::AppAlertService, meta::hc::DtoConsumeAppAlert::Response>(
      "ConsumeAppAlert", RequestOf(*message));
  if (reply.status.ok()) co_return Delivered(message);
  const auto error = reply.status.error_message();
  // Throttling is no reason to switch to the web request: the alert stays at the head, unmarked,
  // for the next round.
  if (IsThrottled(error)) {
    co_await UnscaledDelay(kRetryDelay);
    co_return;
  }
  constexpr auto kMarker = "\n\nError sending alert GRPC:\n";
  // The marker is added once, so an alert that fails ten times carries the first gRPC error and
  // doesn't grow with each retry.
  if (!Contains(message->additionalInfo, kMarker)) {
    message->additionalInfo += kMarker + error;
    queue_.TryApplyHeadChanges(message);
  }
  co_await SendWebRequest(message);
}

// Takes the message by value so that the coroutine's frame owns a reference while it is suspended.
Task<> RemoteAlertService::SendWebRequest(RemoteAlertsQueue::Message message) {
  // Stays true without a web host, so the alert waits and the next round tries the channel again.
  bool shouldRetry = true;
  if (const auto url = HttpsEndpoint(); !url.empty()) {
    const auto response = co_await Fetch({.url = url, .body = ToJson(*message), .timeout = kWebTimeout});
    if (response.IsOk()) {
      Delivered(message);
      co_return RemoteAlertsLogger::Log("Alert sent via web request fallback", message.get());
    }
    const auto error =
        response.error.empty() ? fmt::format("{} {}", response.status, Printable(response.body)) : response.error;
    RemoteAlertsLogger::LogError("Send alert failed: " + error, message.get());
    // A transport error, a 503 (503 / 100 == 5) or a throttled body is retried; a plain 404 is
    // not, and the alert is dropped below.
    shouldRetry = !response.error.empty() || response.status / 100 == 5 || IsThrottled(response.body);
  }
  if (shouldRetry) {
    co_await UnscaledDelay(kRetryDelay);
    co_return;
  }
  queue_.TryDequeueHead(message);
  RemoteAlertsLogger::LogWarning("Alert dropped after non-retryable send failure on web request fallback",
                                 message.get());
}

void RemoteAlertService::Delivered(const RemoteAlertsQueue::Message& message) {
  queue_.TryDequeueHead(message);
  analytics_.SendEvent("RemoteAlert", {{"message", message->message}, {"additionalInfo", message->additionalInfo}},
                       false);
}
