#pragma once
#include "engine/log.h"
#include "services/analytics/analytics_aggregator.h"

// Reports once that the application was updated: stored is the version that analytics has heard of.
class AppVersionTracker {
 public:
  static constexpr auto AppVersionKey = "qz_analytics_app_version", EventAppUpdateKey = "app_update",
                        FromBuildKey = "from_build";
  explicit AppVersionTracker(AnalyticsAggregator& analyticsSender);

 private:
  Subscription sent_;
};

// Reports what nobody in the game has handled, each text once a run: a component that fails does so in every step.
class CrashTracker {
 public:
  static constexpr auto EventName = "crash";
  explicit CrashTracker(AnalyticsAggregator& analyticsSender);

 private:
  struct Told;
  std::shared_ptr<Told> told_;  // lines may come from any thread, also while this goes
  LogListener log_;
};
