/*
 * Start-up steps for sign-in, the game's own services and two rewards programs. Where a step has
 * remote settings it binds them first, because they can decide what follows: which kind of bit
 * service is started, or whether the ZBD program runs at all. Awaited calls within a step run one
 * after another, so a slow one holds up the rest of its step.
 */
#include "app/loader/steps/service_steps.h"

#include "backend/profile/user_profile_service.h"
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "economy/bats/bit_provider.h"
#include "economy/record/game_prefs.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "gameplay/level/revive_service.h"
#include "meta/auth/authentication_service.h"
#include "meta/rewards/zbd_cash_out_prompt_service.h"
#include "meta/rewards/zivazad_handler.h"
#include "services/analytics/analytics_sender_service.h"
#include "services/analytics/user_identifier_service.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<SocialLoadingStep>;
template struct Registered<GameServicesLoadingStep>;
template struct Registered<ZbdSdkLoadingStep>;
template struct Registered<ZivazadLoadingStep>;

void SocialLoadingStep::Construct(Services& services) {
  authentication_ = &services.Get<IAuthenticationService>();
  platform_ = &services.Get<IGamesPlatform>();
  analytics_ = &services.Get<IAnalyticsSenderService>();
}
Task<> SocialLoadingStep::LoadStepInternal() {
  // Both providers are registered before Initialize asks for one by its type. The authentication
  // service takes over their ownership.
  authentication_->RegisterProvider(std::make_unique<SocialPlatformsAuthenticationProvider>(*platform_, *analytics_));
  authentication_->RegisterProvider(std::make_unique<PlayGamesPlatformAuthenticationProvider>(*platform_, *analytics_));
  co_await authentication_->Initialize(AuthenticationType::PlayGamesPlatform);
  co_await NextFrame();
}

void GameServicesLoadingStep::Construct(Services& services) { container_ = &services; }
Task<> GameServicesLoadingStep::LoadStepInternal() {
  // Must come before the choice below, since binding can replace the default Purchasable in
  // BitsFeatureType.
  container_->Get<RemoteConfigService>().Bind(*this);
  container_->Get<UserProfileService>().InitializeInBackground();
  co_await (BitsFeatureType == BitServiceType::Upgradable ? StartBits<IUpgradableBitService>()
                                                          : StartBits<IPurchasableBitService>());
}
// Bits is the interface of the chosen kind. Its service is also published as the plain
// IBitService, so other code needn't know which kind was picked.
template <class Bits>
Task<> GameServicesLoadingStep::StartBits() {
  auto& bits = container_->Get<Bits>();
  container_->Set<Bits, IBitService>(bits);  // first: the game needs one even when something below fails
  co_await container_->Get<IBitProvider>().Initialize();
  co_await container_->Get<IReviveService>().Initialize();
  co_await bits.Initialize();
}

void ZbdSdkLoadingStep::Construct(Services& services) {
  zbdService_ = &services.Get<IZbdService>();
  zbdPresenter_ = &services.Get<IZbdPresenter>();
  zbdCashOutPromptService_ = &services.Get<IZbdCashOutPromptService>();
  userIdentifierService_ = &services.Get<IUserIdentifierService>();
  zbdSettings_ = &services.Get<ZbdSettings>();
  remoteConfigService_ = &services.Get<RemoteConfigService>();
}
Task<> ZbdSdkLoadingStep::LoadStepInternal() {
  remoteConfigService_->Bind(*zbdSettings_);
  co_await NextFrame();
  // Switched off, the step ends here, and neither the service, the presenter nor the prompt is
  // started.
  if (!zbdSettings_->IsZbdEnabled) co_return;
  // Awaited, so the presenter and the prompt start only after the service has finished
  // initialising.
  co_await zbdService_->Initialize(userIdentifierService_->UserId(), _androidAppId);
  zbdPresenter_->Initialize();
  zbdCashOutPromptService_->Initialize();
}

void ZivazadLoadingStep::Construct(Services& services) {
  zivazadHandler_ = &services.Get<ZivazadHandler>();
  zivazadRemoteConfig_ = &services.Get<ZivazadRemoteConfig>();
  remoteConfigService_ = &services.Get<RemoteConfigService>();
  zivazadDistanceProvider_ = &services.Get<ZivazadDistanceProvider>();
}
Task<> ZivazadLoadingStep::LoadStepInternal() {
  constexpr int kMatchesBefore = 3;
  remoteConfigService_->Bind(*zivazadRemoteConfig_);
  zivazadDistanceProvider_->Initialize();
  // Captures the two pointers rather than this, so the condition doesn't depend on how long the
  // step lives. Every part must hold: with 2 finished matches the result is false, with 3 and the
  // rest met it is true.
  zivazadHandler_->Initialize([handler = zivazadHandler_, distances = zivazadDistanceProvider_] {
    return handler->IsZivazadEnabled() && handler->IsClientRegistered() && distances->HasGoals() &&
           !handler->IsDailyCodesLimitReached() && !handler->IsCodeAvailable() &&
           CustomPrefs::GetInt(GamePrefs::MATCHES_FINISHED) >= kMatchesBefore && NetworkReachabilityHandler::IsOnline();
  });
  co_await NextFrame();
}
