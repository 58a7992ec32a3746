#pragma once
#include "backend/profile/grpc_services_provider.h"
#include "core/singletons/settings_singleton.h"
#include "services/alerts/remote_alert_queue.h"

class AnalyticsAggregator;

ENUM_FLAGS(DebugAlertsPolicy, Release = 1, DebugBuild = 2, Editor = 4, All = 7)
ENUM(AlertServiceProfile, Develop = 0, Release = 1)

// Where alerts go when the backend's channel refuses them: https://… without a path. Empty: nowhere.
struct RemoteAlertSettings : SettingsSingleton<RemoteAlertSettings> {
  std::string developHost, releaseHost;
  REFLECT(RemoteAlertSettings, developHost, releaseHost)
};

struct RemoteAlertOptions {
  DebugAlertsPolicy alertsPolicy = DebugAlertsPolicy::Release;  // the builds whose alerts count
  AlertServiceProfile profile = AlertServiceProfile::Release;
  bool registerAsInstance = true;  // and hear of mistakes in the remote values
  bool usePersistentQueue = true;
  std::string persistentQueuePrefsKey = "RemoteAlertQueue";
};

// Delivers alerts to the makers of the game, one after the other: over the backend's channel, or else by a
// plain web request. Those that find no way out wait, also for the next start.
class RemoteAlertService {
 public:
  RemoteAlertService(GrpcServicesProvider& services, AnalyticsAggregator& analytics,
                     const RemoteAlertOptions& options = {});
  ~RemoteAlertService();
  RemoteAlertService(const RemoteAlertService&) = delete;
  RemoteAlertService& operator=(const RemoteAlertService&) = delete;

  static RemoteAlertService* Instance() { return instance_; }
  static DebugAlertsPolicy GetBuildType();

  void Alert(const RemoteAlertMessage& message);
  void ClearQueue() { queue_.Clear(); }
  std::string HttpsEndpoint() const;  // empty without a host
  DebugAlertsPolicy AlertsPolicy;

 private:
  void StartRemoteAlertLoop();
  Task<> RunRemoteAlertLoop();
  Task<> TrySendAlert();
  Task<> SendWebRequest(RemoteAlertsQueue::Message message);
  void Delivered(const RemoteAlertsQueue::Message& message);

  static inline RemoteAlertService* instance_ = nullptr;
  GrpcServicesProvider& services_;
  AnalyticsAggregator& analytics_;
  AlertServiceProfile profile_;
  RemoteAlertsQueue queue_;
  Subscription remoteValueAlerts_;
  std::optional<Task<>> loop_;
};
