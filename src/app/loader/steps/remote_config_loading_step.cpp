#include "app/loader/steps/remote_config_loading_step.h"

#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "services/ads/in_game_ab_test_data.h"
#include "services/analytics/remote_config_service.h"

template struct Registered<RemoteConfigLoadingStep>;

void RemoteConfigLoadingStep::Construct(Services& services) {
  inGameAbTestData_ = &services.Get<InGameAbTestData>();
  remoteConfigService_ = &services.Get<RemoteConfigService>();
}

Task<> RemoteConfigLoadingStep::LoadStepInternal() {
  constexpr double kFirstLaunchFetchAwaitDuration = 30, kDefaultFetchAwaitDuration = 10;
  const auto isOver = std::make_shared<bool>(false);
  Start(Fetch(isOver));  // goes on for later updates when it takes too long
  if (NetworkReachabilityHandler::Instance().NetworkStatus() != NetworkReachability::NotReachable) {
    const double limit =
        CustomPrefs::HasKey("first_launch_complete") ? kDefaultFetchAwaitDuration : kFirstLaunchFetchAwaitDuration;
    const double due = Clock::Main().Now() + limit;
    co_await Until([=] { return *isOver || Clock::Main().Now() >= due; });
    if (!*isOver) LogWarning("[RemoteConfigs]: no values after {} s", limit);
  }
  remoteConfigService_->Bind(*inGameAbTestData_);
  co_await NextFrame();
}

Task<> RemoteConfigLoadingStep::Fetch(std::shared_ptr<bool> isOver) {
  const auto fetched = remoteConfigService_->firebaseRemoteConfigsDataFetched.Subscribe([isOver] { *isOver = true; });
  try {
    if (co_await remoteConfigService_->InitializeWithFirebaseAsync())
      co_await Until([isOver] { return *isOver; });
    else
      LogWarning("[RemoteConfigs]: the service refuses to start");
  } catch (const std::exception& e) {
    LogError("[RemoteConfigs]: {}", e.what());
  }
  *isOver = true;  // nothing more will come
}
