/*
 * Gives the remote values a limited time to arrive during the loading, then binds the A/B test
 * data to what the service has by then.
 */
#include "app/loader/steps/remote_config_loading_step.h"

#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "services/analytics/ab_group_event_sender.h"

template struct Registered<RemoteConfigLoadingStep>;

void RemoteConfigLoadingStep::Construct(Services& services) {
  inGameAbTestData_ = &services.Get<InGameAbTestData>();
  remoteConfigService_ = &services.Get<RemoteConfigService>();
  analyticsSender_ = &services.Get<IAnalyticsSenderService>();
  abGroupEventSender_ = &services.Get<ABGroupEventSender>();
}

Task<> RemoteConfigLoadingStep::LoadStepInternal() {
  constexpr double kFirstLaunchFetchAwaitDuration = 30, kDefaultFetchAwaitDuration = 10;
  // Registered before the wait, so it is in place whatever the fetch brings.
  analyticsSender_->Register(*abGroupEventSender_);
  const bool isOnline = NetworkReachabilityHandler::IsOnline();
  // Online without the first_launch_complete key the limit is 30 s, with the key 10 s; offline it
  // is 0 whether or not the key is there.
  const double limit = !isOnline                                      ? 0
                       : CustomPrefs::HasKey("first_launch_complete") ? kDefaultFetchAwaitDuration
                                                                      : kFirstLaunchFetchAwaitDuration;
  // The service goes on by itself: what comes later reaches the running game.
  const auto hasValues = co_await Within(limit, remoteConfigService_->InitializeWithFirebaseAsync());
  if (!hasValues && isOnline) LogWarning("[RemoteConfigs]: no values after {} s", limit);
  // Done even when no values came: running out of time doesn't fail the step.
  remoteConfigService_->Bind(*inGameAbTestData_);
  co_await NextFrame();
}
