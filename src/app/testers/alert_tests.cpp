/*
 * Sends test alerts by three possible services: the game's own instance, or one of two auxiliary
 * ones for develop and release, each with its own provider and saved queue. ServiceOf builds an
 * auxiliary service on first need and keeps it; the constructor already does so where a saved
 * queue still holds messages. Each message carries a tag kept in the prefs. The console actions
 * capture this object, so it must live as long as they can be invoked.
 */
#include "app/testers/alert_tests.h"

#include <random>

#include "core/prefs/custom_prefs.h"
#include "debug/debug_tool.h"
#include "engine/scene/services.h"
#include "services/alerts/remote_alerts_logger.h"
#include "services/analytics/analytics_aggregator.h"

namespace {
// Both the generator and the check of a stored tag use this alphabet. Taking a character out makes
// stored tags that contain it count as unsound, and they are replaced at the next read.
constexpr std::string_view kAlphabet = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr auto kHashKey = "Velko.RemoteAlertService.TestMessageHash", kCategory = "App Alerts";
constexpr std::size_t kHashLength = 4;
}  // namespace

// Both auxiliaries get their keys from the default initialisers before this body runs, so the
// start-up check can use them.
RemoteAlertTests::RemoteAlertTests(Services& services) : services_(services) { InitializeWhatWaits(); }

void RemoteAlertTests::AddOptions(DebugTool& tool) {
  // Wraps an action so that a std::exception ends in the log instead of reaching the console. The
  // name is kept as a bare pointer, so it must outlive the action, as a literal does.
  const auto add = [&](const char* name, std::function<void()> action) {
    tool.Console().AddAction(
        name,
        [name, action = std::move(action)] {
          RemoteAlertsLogger::Log(fmt::format("DebugTool action invoked: {}.", name));
          try {
            action();
          } catch (const std::exception& e) {
            RemoteAlertsLogger::LogError(fmt::format("DebugTool action failed: {}. {}", name, e.what()));
          }
        },
        kCategory);
  };
  add("Send Default", [this] { Send(RemoteAlertTestChannel::Default); });
  add("Send to Current channel", [this] { Send(RemoteAlertTestChannel::Current); });
  add("Send to Develop channel", [this] { Send(RemoteAlertTestChannel::Develop); });
  add("Send to Release channel", [this] { Send(RemoteAlertTestChannel::Release); });
  add("Update test hash", [this] { UpdateTestMessageHash(); });
  add("Clear Queue", [this] { ClearQueue(); });
}

// ---- sending ----
RemoteAlertMessage RemoteAlertTests::Send(RemoteAlertTestChannel channel) {
  // The message is returned even when nothing was sent, so getting one back is no proof that it
  // went out.
  RemoteAlertMessage message;
  message.message = fmt::format("Test Remote Alert [{}]", GetOrCreateTestMessageHash());
  const bool isDevelop = channel == RemoteAlertTestChannel::Develop;
  message.additionalInfo =
      fmt::format("This is a test alert sent from the game to {} channel.", isDevelop ? "develop" : "release");
  // These two go by the auxiliary services and need no running game service; Default and Current
  // go on below.
  if (isDevelop || channel == RemoteAlertTestChannel::Release) {
    SendTo(isDevelop ? develop_ : release_, message);
    return message;
  }
  const bool isCurrent = channel == RemoteAlertTestChannel::Current;
  auto* service = RemoteAlertService::Instance();
  if (!service) {
    RemoteAlertsLogger::LogWarning(
        fmt::format("Test alert was not sent to {} channel because RemoteAlertService.Instance is not initialized.",
                    isCurrent ? "current" : "default"));
    return message;
  }
  // Kept so that the policy set for Current lasts for this one Alert. Otherwise the game's later
  // alerts would go out under All as well. For Default the same value is simply written back.
  const auto policy = service->AlertsPolicy;
  if (isCurrent) service->AlertsPolicy = DebugAlertsPolicy::All;  // whatever this build is
  service->Alert(message);
  service->AlertsPolicy = policy;
  return message;
}
void RemoteAlertTests::SendTo(Auxiliary& auxiliary, const RemoteAlertMessage& message) {
  // Null means that there is no address; ServiceOf has logged that by now, and the message is
  // dropped.
  if (auto* service = ServiceOf(auxiliary)) service->Alert(message);
}

// ---- the servers' own services ----
void RemoteAlertTests::InitializeWhatWaits() {
  for (auto* auxiliary : {&develop_, &release_}) {
    // The saved state is read through a temporary queue object, so an empty queue costs neither a
    // service nor a channel.
    if (!RemoteAlertsPersistentQueue(auxiliary->queueKey).GetSavedState().HasMessages()) continue;
    RemoteAlertsLogger::Log(
        fmt::format("[{0}] Saved {1} remote alert queue detected during start-up. Creating {1} test service.",
                    auxiliary->logKey, auxiliary->name));
    // The pointer isn't needed here: the aim is a service that has the same queue key.
    ServiceOf(*auxiliary);
  }
}
// The auxiliary keeps ownership of what is returned. A failure isn't remembered, so the next call
// reads the config and tries again.
RemoteAlertService* RemoteAlertTests::ServiceOf(Auxiliary& auxiliary) {
  if (auxiliary.service) return auxiliary.service.get();
  RemoteAlertsLogger::Log(fmt::format("[{}] Creating {} test alert service with persistent queue key '{}'.",
                                      auxiliary.logKey, auxiliary.name, auxiliary.queueKey));
  const auto& connections = ClientConfigProvider::Instance();
  const auto config = auxiliary.profile == AlertServiceProfile::Develop ? connections.GetDevelopmentConfig()
                                                                        : connections.GetReleaseConfig();
  if (config.url.empty()) {
    RemoteAlertsLogger::LogWarning(
        fmt::format("[{}] Test alert service was not created: there is no address.", auxiliary.logKey));
    return nullptr;
  }
  // Comes first because the service is built on this provider. The struct also declares it before
  // the service, so the service is destroyed before the provider it was given.
  auxiliary.provider = std::make_unique<GrpcServicesProvider>(config);
  // Send and ClearQueue find the game's service through Instance(), so the auxiliary ones must not
  // register themselves there.
  auxiliary.service =
      std::make_unique<RemoteAlertService>(*auxiliary.provider, services_.Get<AnalyticsAggregator>(),
                                           RemoteAlertOptions{.alertsPolicy = DebugAlertsPolicy::All,
                                                              .profile = auxiliary.profile,
                                                              .registerAsInstance = false,
                                                              .persistentQueuePrefsKey = auxiliary.queueKey});
  return auxiliary.service.get();
}
void RemoteAlertTests::ClearQueue() {
  if (auto* service = RemoteAlertService::Instance()) service->ClearQueue();
  ClearQueue(develop_);
  ClearQueue(release_);
}
void RemoteAlertTests::ClearQueue(Auxiliary& auxiliary) {
  // A live service clears its own queue. Without one the saved data is cleared directly, so that
  // clearing never builds a service.
  if (auxiliary.service) return auxiliary.service->ClearQueue();
  RemoteAlertsPersistentQueue(auxiliary.queueKey).ClearSavedData(true);
  CustomPrefs::Save();
  RemoteAlertsLogger::Log(fmt::format("[{}] Saved {} test alert queue cleared.", auxiliary.logKey, auxiliary.name));
}

// ---- the tag ----
std::string RemoteAlertTests::GetOrCreateTestMessageHash() {
  auto stored = CustomPrefs::GetString(kHashKey);
  // Lower case is forgiven: a stored "ab3z" is returned as "AB3Z", though the prefs keep what they
  // had. The parameter is unsigned because toupper isn't defined for negative char values.
  std::ranges::transform(stored, stored.begin(), [](unsigned char c) { return std::toupper(c); });
  // A text of the wrong length, such as an empty one, or with a foreign character, as in "AB-1",
  // leads to a new tag.
  const bool isSound = stored.size() == kHashLength && stored.find_first_not_of(kAlphabet) == std::string::npos;
  return isSound ? stored : UpdateTestMessageHash();
}
std::string RemoteAlertTests::UpdateTestMessageHash() {
  std::random_device random;  // the game's own source of chance stays as it is
  std::string hash(kHashLength, ' ');
  // The remainder is an index from 0 to 35: a draw of 71 gives 35, the letter Z. Four places make
  // 1,679,616 possible tags, enough to tell testers apart but no promise of uniqueness.
  for (char& letter : hash) letter = kAlphabet[random() % kAlphabet.size()];
  CustomPrefs::SetString(kHashKey, hash, true);
  RemoteAlertsLogger::Log(fmt::format("Updated remote alert test hash to {}.", hash));
  return hash;
}
