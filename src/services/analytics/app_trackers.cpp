/*
 * Turns two facts into analytics events: that the build differs from the one last recorded, and
 * that an exception was logged. The version check runs in the constructor and keeps its state in
 * the preferences. The crash tracker listens to the log and moves the work to the main thread,
 * where its set of known texts is kept.
 */
#include "services/analytics/app_trackers.h"

#include "core/platform/build_version.h"
#include "core/util/app_version.h"
#include "engine/platform/preferences.h"
#include "engine/time/task.h"

AppVersionTracker::AppVersionTracker(AnalyticsAggregator& analyticsSender) {
  auto& store = Preferences::Main();
  const auto stored = AppVersion::FromText(store.GetString(AppVersionKey));
  // With no readable stored version there is nothing to compare with, so the build is recorded
  // without a report.
  if (!stored) store.SetString(AppVersionKey, kBuildVersion);
  if (!stored || stored == AppVersion::FromText(kBuildVersion)) return;
  // The new version is stored only after AppMetrica has got the event; a run that ends earlier
  // reports again. Subscribing first catches an answer raised within SendEvent.
  sent_ = analyticsSender.EventSent.Subscribe([this](AnalyticsServiceType type, const std::string& name) {
    if (!Has(type, AnalyticsServiceType::AppMetrica) || name != EventAppUpdateKey) return;
    Preferences::Main().SetString(AppVersionKey, kBuildVersion);
    Preferences::Main().Flush();
    sent_ = {};
  });
  analyticsSender.SendEvent(EventAppUpdateKey, {{FromBuildKey, stored->Text()}}, false,
                            AnalyticsServiceType::AppMetrica);
}

struct CrashTracker::Told {
  AnalyticsAggregator& analyticsSender;
  std::set<std::string> messages = {};
};
CrashTracker::CrashTracker(AnalyticsAggregator& analyticsSender)
    : told_(std::make_shared<Told>(analyticsSender)),
      log_([told = std::weak_ptr(told_)](LogLevel level, std::string_view text) {
        if (level != LogLevel::Exception) return;
        Tasks::Main().Post([told, message = std::string(text)] {
          const auto here = told.lock();
          // A task that outlives the tracker finds nothing to lock and ends here.
          if (!here || !here->messages.insert(message).second) return;
          here->analyticsSender.SendEvent(
              EventName, {{"message", message}, {"stacktrace", ""}, {"appVersion", kBuildVersion}}, true);
        });
      }) {}
