/*
 * Translates what the consent manager reports into SetHasUserConsent() calls on the aggregator,
 * and tells the services when the player switches data collection off or on again. The end of the
 * consent flow sets the first state, and later changes come through OnConsentChanged(). isRevoked_
 * links the two: it decides whether a consent counts as switching on again. The migration at the
 * end is independent of this and works on the preferences alone.
 */
#include "services/analytics/user_consent_manager_integration.h"

#include "engine/log.h"
#include "engine/platform/preferences.h"
#include "services/consent/user_consent_manager.h"

namespace {
constexpr auto LogPrefix = "[AnalyticsAggregator] [UCM]";
constexpr auto kToggleEvent = "data_collection_toggle";

// To whom the consent manager tells a change himself.
AnalyticsServiceType CoveredServices() {
  auto covered = AnalyticsServiceType::Default;
  // Names must match exactly; others add nothing to the mask. SendToggleEvent() leaves the
  // services in the mask out, which would otherwise hear of the change twice.
  for (const auto& sdk : UserConsentManager::Instance().DataCollectionToggleSdks()) {
    if (sdk == "Firebase Analytics") covered = covered | AnalyticsServiceType::Firebase;
    if (sdk == "AppsFlyer") covered = covered | AnalyticsServiceType::Appsflyer;
    if (sdk == "AppMetrica") covered = covered | AnalyticsServiceType::AppMetrica;
  }
  return covered;
}
}  // namespace

UserConsentManagerIntegration::UserConsentManagerIntegration(AnalyticsAggregator& aggregator)
    : aggregator_(aggregator), isRevoked_(UserConsentManager::Instance().IsGdprConsentRevoked()) {
  auto& consent = UserConsentManager::Instance();
  flowFinished_ = consent.FlowFinished.Subscribe([this] { OnFlowFinished(); });
  consentChanged_ = consent.GdprConsentChanged.Subscribe([this](bool hasConsent) { OnConsentChanged(hasConsent); });
  toggleParameters_ = consent.AddDataCollectionToggleParameters(
      [this](AnalyticsParameters& parameters) { AddPatchedParameters(parameters); });
  // The flow may have ended before the subscription above, and its event would then be missed.
  if (consent.IsFlowFinished()) OnFlowFinished();
}
UserConsentManagerIntegration::~UserConsentManagerIntegration() {
  // The registered function holds this object's address, so it must not stay behind.
  UserConsentManager::Instance().RemoveDataCollectionToggleParameters(toggleParameters_);
}

void UserConsentManagerIntegration::OnFlowFinished() {
  const auto& consent = UserConsentManager::Instance();
  if (!consent.IsGdprAnswered())
    return LogInfo("{} No GDPR answer yet: the events are kept until the user answers.", LogPrefix);
  const bool hasConsent = consent.GdprConsent();
  isRevoked_ = consent.IsGdprConsentRevoked();
  LogInfo("{} The UCM flow finished: SetHasUserConsent({}).", LogPrefix, hasConsent ? "True" : "False");
  aggregator_.SetHasUserConsent(hasConsent);
}

void UserConsentManagerIntegration::OnConsentChanged(bool hasConsent) {
  if (!hasConsent) {
    isRevoked_ = true;
    SendToggleEvent(false);  // while it may still leave
    LogInfo("{} The consent is revoked: SetHasUserConsent(False).", LogPrefix);
    return aggregator_.SetHasUserConsent(false);
  }
  // Reads and clears the flag in one step. A first consent, or a repeated one, therefore sends no
  // toggle event.
  const bool wasRevoked = std::exchange(isRevoked_, false);
  LogInfo("{} The consent is given: SetHasUserConsent(True).", LogPrefix);
  // Here the consent goes first, the reverse of revoking, so that the event finds sending allowed.
  aggregator_.SetHasUserConsent(true);
  if (wasRevoked) SendToggleEvent(true);
}
void UserConsentManagerIntegration::SendToggleEvent(bool hasConsent) {
  auto parameters = AnalyticsParameters::object();
  // Also runs AddPatchedParameters(), registered in the constructor. "value" is set afterwards and
  // so has the last word.
  UserConsentManager::Instance().CollectDataCollectionToggleParameters(parameters);
  const char* value = hasConsent ? "true" : "false";
  parameters["value"] = value;
  if (const int count = aggregator_.SendToServicesExcept(CoveredServices(), kToggleEvent, parameters))
    LogInfo("{} {} value={} sent to {} services.", LogPrefix, kToggleEvent, value, count);
}
void UserConsentManagerIntegration::AddPatchedParameters(AnalyticsParameters& parameters) const {
  // The aggregator's entries replace those of the same name.
  parameters.update(aggregator_.PatchParameters(kToggleEvent, parameters));
}

void AppsFlyerConsentStopMigration::Migrate() {
  constexpr auto MigratedKey = "appsflyer_consent_stop_migrated", UcmGdprStateKey = "ucm_gdpr_state",
                 UcmAppsFlyerStoppedKey = "ucm_appsflyer_stopped";
  auto& store = Preferences::Main();
  if (store.Has(MigratedKey)) return;
  const auto state = static_cast<GdprConsentState>(store.GetInt(UcmGdprStateKey));
  // Any state but the two granted ones, so also None and Revoked, sets the stop.
  if (state != GdprConsentState::Granted && state != GdprConsentState::AutoGranted) {
    store.SetInt(UcmAppsFlyerStoppedKey, 1);
    LogInfo("[Appsflyer] The stop for the consent state {} is handed over to UCM.", NameOf(state));
  }
  // Written after the stop and flushed with it; later runs find it and return at once.
  store.SetInt(MigratedKey, 1);
  store.Flush();
}
