/*
 * Fills the service container for the whole program. InstallBindings first settles consent, then
 * binds identity, analytics, advertising, partner promotion and the game in groups, and finally
 * asks for a few services by hand because they have to listen from the start. Factories look up
 * what they need in the container at the time they run, so a service may depend on one that a
 * later group binds. That holds only while nothing is looked up before the last group is in.
 */
#include "app/bindings/services_installer.h"

#include "app/loader/technical_analytics.h"
#include "app/testers/alert_tests.h"
#include "app/testers/testers_tools.h"
#include "backend/profile/user_profile_service.h"
#include "core/platform/advertising_identifier_service.h"
#include "core/platform/local_notification_manager.h"
#include "debug/cheats_service.h"
#include "debug/debug_tool.h"
#include "economy/ads/ad_data_overrides.h"
#include "economy/ads/advertising_necessary_game_data.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/bats/purchasable_bit_service.h"
#include "economy/bats/upgradable_bit_service.h"
#include "economy/exchange/exchange_lots_data.h"
#include "engine/scene/services.h"
#include "gameplay/level/revive_service.h"
#include "meta/auth/authentication_service.h"
#include "meta/leaderboard/leaderboard_api_client.h"
#include "meta/rewards/zbd_cash_out_prompt_service.h"
#include "meta/rewards/zivazad_analytics_sender.h"
#include "meta/rewards/zivazad_handler.h"
#include "services/ads/editor_advertising_service.h"
#include "services/ads/max_advertising_service_implementor.h"
#include "services/ads/posters/advertising_placement_events.h"
#include "services/ads/posters/advertising_placement_service.h"
#include "services/ads/posters/gadsme_service.h"
#include "services/alerts/remote_alert_service.h"
#include "services/analytics/ab_group_event_sender.h"
#include "services/analytics/analytics_implementors.h"
#include "services/analytics/app_trackers.h"
#include "services/analytics/apps_flyer_attribution.h"
#include "services/analytics/global_parameters_collector.h"
#include "services/analytics/user_consent_manager_integration.h"
#include "services/analytics/user_identifier_service.h"
#include "services/consent/sdk_consent_integrations.h"

namespace {
constexpr auto kAnalyticsId = "5d8f1c62-3a7b-4e09-9c54-b2e6a71d0f38";  // names the game, no secret

// Where two types are given, the second is the interface that callers ask for, so another
// implementation can be put in here without touching them.
void BindIdentity(Services& services) {
  services.Bind<AdvertisingIdentifierService>();
  services.Bind<UserIdentifierService, IUserIdentifierService>();
  services.Bind<LocalGamesPlatform, IGamesPlatform>();
  services.Bind<AuthenticationService, IAuthenticationService>();
  services.Bind<ForcedAuthenticationService, IForcedAuthenticationService>();
  services.Bind<SocialService, ISocialService>();
  services.Bind<LocalNotificationManager>();
}
void BindAnalytics(Services& services) {
  services.Bind<RemoteConfigService>();
  // The config already exists as a shared instance, so it is set in the container and not built by
  // it.
  services.Set<AppsFlyerConfig>(AppsFlyerConfig::Instance());
  services.Bind<AppsFlyerService>();
  services.Bind<AppsFlyerAttribution>();
  services.Bind<AppsFlyerAnalyticsServiceImplementor>();
  services.Bind<FirebaseAnalyticsServiceImplementor>();
  // A factory is needed because the config is put together here from the id and the kind of build.
  services.Bind<AppMetricaService>([](Services&) {
    return std::make_unique<AppMetricaService>(
        AppMetricaServiceConfig{.ApiKey = kAnalyticsId, .IsDebug = BuildInfo::IsDebugBuild});
  });
  services.Bind<AppMetricaServiceImplementor>();
  services.Bind<AnalyticsAggregator>();
  services.Bind<UserConsentManagerIntegration>();
  services.Bind<AppVersionTracker>();
  services.Bind<CrashTracker>();
  services.Bind<GlobalParametersCollector, IGlobalParametersCollector>();
  services.Bind<AnalyticsSenderService, IAnalyticsSenderService>();
  // GrpcServicesProvider is bound only later, in BindGame. This factory therefore must not run
  // until all groups are bound, which is why InstallBindings asks for the alerts at its end.
  services.Bind<RemoteAlertService>([](Services& s) {
    return std::make_unique<RemoteAlertService>(s.Get<GrpcServicesProvider>(), s.Get<AnalyticsAggregator>());
  });
  services.Bind<ABGroupEventSender>();
  services.Bind<TechnicalAnalyticsSender, ITechnicalAnalytics>();
}
void BindAdvertising(Services& services) {
  services.Bind<MaxAdvertisingServiceImplementor>();
  services.Bind<EditorAdvertisingServiceImplementor>(
      [](Services&) { return std::make_unique<EditorAdvertisingServiceImplementor>(); });
  services.Bind<AdvertisingNecessaryGameData>();
  services.Bind<InGameAbTestData>();
  services.Bind<MediaSourcesConfig>();
  services.Bind<AdDataOverrides>();
  // The settings carry addresses of services, not copies, so those services must live as long as
  // the manager uses them. Both ad services are handed over, the Max one first and the editor one
  // second. Looking them up here also means that asking for the manager asks for all four objects
  // named in its settings.
  services.Bind<CustomAdvertisingManager>([](Services& s) {
    return std::make_unique<CustomAdvertisingManager>(AdvertisingManagerSettings{
        .AdServices = {&s.Get<MaxAdvertisingServiceImplementor>(), &s.Get<EditorAdvertisingServiceImplementor>()},
        .AdvertisingInfo = &s.Get<AdvertisingNecessaryGameData>(),
        .AbTestData = {&s.Get<InGameAbTestData>()}});
  });
  services.Bind<GadsmeSdk>();
  services.Bind<GadsmeService, IGadsmeService>();
  services.Bind<AdvertisingPlacementService>();
}
void BindPartnerPromotion(Services& services) {
  services.Bind<ZivazadRemoteConfig>();
  services.Bind<ZivazadDistanceProvider>();
  services.Bind<ZivazadAnalyticsSender>();
  services.Bind<ZivazadHandler>();
}
void BindGame(Services& services) {
  services.Bind<ReviveService, IReviveService>();
  services.Bind<CheatsService, ICheatsService>();
  services.Bind<BitProvider, IBitProvider>();
  services.Bind<PurchasableBitService, IPurchasableBitService>();
  services.Bind<UpgradableBitService, IUpgradableBitService>();
  services.Bind<LeaderboardApiClient>();
  services.Bind<HttpZbdSdk, IZbdSdk>();
  services.Bind<ZbdService, IZbdService>();
  services.Bind<ZbdPresenter, IZbdPresenter>();
  services.Bind<ZbdCashOutPromptService, IZbdCashOutPromptService>();
  services.Bind<ZbdSettings>();
  services.Bind<ExchangeLotsData>();
  // The client config comes from a shared instance, so the factory leaves its container argument
  // unused.
  services.Bind<GrpcServicesProvider>(
      [](Services&) { return std::make_unique<GrpcServicesProvider>(ClientConfigProvider::Instance()); });
  services.Bind<PrefsProfileProvider, IProfileProvider>();
  // The profile service gets the same backend provider that the remote alerts look up, together
  // with the profile store bound just above.
  services.Bind<UserProfileService>([](Services& s) {
    return std::make_unique<UserProfileService>(s.Get<GrpcServicesProvider>(), s.Get<IProfileProvider>(),
                                                s.All<ISocialPlatform>());
  });
  services.Bind<RemoteAlertTests>([](Services& s) { return std::make_unique<RemoteAlertTests>(s); });
  // The tool can be looked up in every build, but the testers' tools go into it only in a debug
  // build. They are installed before the tool is returned, so whoever asks first already finds
  // them there.
  services.Bind<DebugTool>([](Services& s) {
    auto tool = std::make_unique<DebugTool>(s);
    if (BuildInfo::IsDebugBuild) TestersTools::Install(*tool, s);
    return tool;
  });
}
// Before the first scene: who collects data hears what the player answered in earlier runs.
void PrepareConsent() {
  // The order matters: the migration runs before the reset, and both integrations register after
  // it, so the reset cannot touch what they have registered.
  AppsFlyerConsentStopMigration::Migrate();
  SdkConsent::Reset();
  AppsFlyerConsentIntegration::Register();
  AppMetricaConsentIntegration::Register();
}
}  // namespace

// Consent is prepared before a single service is bound, hence before a tracker can be created. The
// groups themselves only need to be complete before the lookups at the end.
void ServicesInstaller::InstallBindings(Services& services) {
  PrepareConsent();
  BindIdentity(services);
  BindAnalytics(services);
  BindAdvertising(services);
  BindPartnerPromotion(services);
  BindGame(services);
  // Stays behind the groups, so that the advertising services are already bound when the placement
  // events are set up.
  GadsmeAdvertisingPlacementEvents::Initialize();
  // These listen by themselves.
  services.Get<RemoteAlertService>();  // alerts of the last run wait
  // The results are dropped because the lookup is what counts: it brings the object to life, and
  // from then on it listens. Without these calls each would wait until somebody else asked for it.
  services.Get<UserConsentManagerIntegration>();
  services.Get<AppVersionTracker>();
  services.Get<CrashTracker>();
  services.Get<AppsFlyerAttribution>();
}
