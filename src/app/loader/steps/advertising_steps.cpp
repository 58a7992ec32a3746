/*
 * Start-up steps that bring up advertising. Each takes its services from the container in
 * Construct and uses them in LoadStepInternal. The step for the ad library is the involved one: it
 * picks one of two libraries, tries once to start it as part of the loading, and hands a failed
 * start to a loop in the background, so that the loading goes on without ads. The attribution step
 * binds its remote settings before it initialises the overrides.
 */
#include "app/loader/steps/advertising_steps.h"

#include "economy/ads/ad_data_overrides.h"
#include "economy/ads/advertising_necessary_game_data.h"
#include "economy/ads/custom_advertising_manager.h"
#include "engine/scene/services.h"
#include "engine/time/waits.h"
#include "services/ads/max_advertising_service_implementor.h"
#include "services/ads/max_settings.h"
#include "services/ads/posters/gadsme_service.h"
#include "services/analytics/user_identifier_service.h"
#include "services/consent/user_consent_manager.h"

template struct Registered<ApplovinLoadingStep>;
template struct Registered<CustomAdvertisingManagerLoadingStep>;
template struct Registered<AdvertisingSettingsRefreshLoadingStep>;
template struct Registered<AttributionAdsLoadingStep>;
template struct Registered<GadsmeLoadingStep>;

void ApplovinLoadingStep::Construct(Services& services) {
  userIdentifierService_ = &services.Get<IUserIdentifierService>();
  maxAdvertisingServiceImplementor_ = &services.Get<MaxAdvertisingServiceImplementor>();
}
Task<> ApplovinLoadingStep::LoadStepInternal() {
  maxAdvertisingServiceImplementor_->InitModules();
  if (KxMaxSettings::Instance().SdkKey.empty()) co_return;  // no library would let it in
  // Read once and passed on to KeepStarting, so the retries stay with the library that was tried
  // first even if the flag changes meanwhile.
  const bool isMetica = maxAdvertisingServiceImplementor_->isMeticaEnabled;
  LogInfo("[AdvertisingSDK] {} enabled", isMetica ? "Metica" : "Applovin");
  if (!co_await (isMetica ? StartMetica() : StartMax())) {
    LogWarning("[AdvertisingSDK] The service can't be reached or refuses: there are no ads until it starts");
    // Not awaited: the retries run beside the loading, which goes on after the next frame.
    Start(KeepStarting(isMetica));
  }
  co_await NextFrame();
}
Task<> ApplovinLoadingStep::KeepStarting(bool isMetica) {
  bool hasStarted = false;
  // Counts from 1 because the try in LoadStepInternal has already failed: the first pause is
  // RetryPause(1), and after another failure RetryPause(2). The number of tries has no limit.
  for (int failures = 1; !hasStarted; ++failures) {
    co_await Delay(RetryPause(failures));
    hasStarted = co_await (isMetica ? StartMetica() : StartMax());
  }
  LogInfo("[AdvertisingSDK] The service has started after all");
}

// Looks at consent only after a successful start, and passes on the stored answer only when
// HasUserConsent() is false. A failed try leaves both settings alone.
Task<bool> ApplovinLoadingStep::StartMax() {
  const auto& settings = KxMaxSettings::Instance();
  IAdsSdk& sdk = maxAdvertisingServiceImplementor_->MaxSdk();
  const bool hasStarted = co_await sdk.Initialize(
      {.sdkKey = settings.SdkKey,
       .userId = userIdentifierService_->UserId(),
       .verbose = BuildInfo::IsDebugBuild,
       .extraParameters = {
           {"disable_b2b_ad_unit_ids", settings.NeftaDynamicRewardedId + "," + settings.NeftaDynamicInterstitialId}}});
  if (hasStarted && !sdk.HasUserConsent()) {
    sdk.SetHasUserConsent(UserConsentManager::Instance().GdprConsent());
    sdk.SetDoNotSell(false);
  }
  co_return hasStarted;
}
// Unlike StartMax it sets consent before Initialize, and again on every try, so a retry carries
// the answer held at that moment.
Task<bool> ApplovinLoadingStep::StartMetica() {
  const auto& settings = KxMaxSettings::Instance();
  IAdsSdk& sdk = maxAdvertisingServiceImplementor_->MeticaSdk();
  sdk.SetHasUserConsent(UserConsentManager::Instance().GdprConsent());
  sdk.SetDoNotSell(false);
  co_return co_await sdk.Initialize({.sdkKey = settings.SdkKey,
                                     .userId = userIdentifierService_->UserId(),
                                     .apiKey = settings.MeticaApiKey,
                                     .appId = settings.MeticaAppId,
                                     .verbose = BuildInfo::IsDebugBuild});
}

void CustomAdvertisingManagerLoadingStep::Construct(Services& services) {
  customAdvertisingManager_ = &services.Get<CustomAdvertisingManager>();
}
Task<> CustomAdvertisingManagerLoadingStep::LoadStepInternal() {
  co_await customAdvertisingManager_->InitializeService();
  co_await NextFrame();
}

void AdvertisingSettingsRefreshLoadingStep::Construct(Services& services) {
  advertisingInfo_ = &services.Get<AdvertisingNecessaryGameData>();
}
Task<> AdvertisingSettingsRefreshLoadingStep::LoadStepInternal() {
  advertisingInfo_->InitListeners();
  co_await NextFrame();
}

void AttributionAdsLoadingStep::Construct(Services& services) {
  mediaSourcesConfig_ = &services.Get<MediaSourcesConfig>();
  adDataOverrides_ = &services.Get<AdDataOverrides>();
  remoteConfigService_ = &services.Get<RemoteConfigService>();
}
Task<> AttributionAdsLoadingStep::LoadStepInternal() {
  remoteConfigService_->Bind(*mediaSourcesConfig_);
  // The step is complete only when this returns, so in a Sync group the steps after it wait as
  // well.
  co_await adDataOverrides_->Initialize();
  co_await NextFrame();
}

void GadsmeLoadingStep::Construct(Services& services) { gadsmeService_ = &services.Get<IGadsmeService>(); }
Task<> GadsmeLoadingStep::LoadStepInternal() {
  gadsmeService_->Initialize();
  co_await NextFrame();
}
