/*
 * Connects two SDKs to SdkConsent, each through its own Apply and SendToggleEvent. The attribution
 * one is registered as unbuffered, and a mark in the preferences tells a stop made here from one
 * made by the game. The analytics one is buffered; an answer that comes before its activation
 * isn't kept here but asked for again in OnActivation.
 */
#include "services/consent/sdk_consent_integrations.h"

#include "engine/platform/preferences.h"
#include "services/analytics/data_services.h"
#include "services/consent/consent_log.h"

// ---- attribution ----
void AppsFlyerConsentIntegration::Register() { SdkConsent::Register(Sdk, &Apply, &SendToggleEvent, false); }

bool AppsFlyerConsentIntegration::StoppedByUcm() { return Preferences::Main().GetInt(StoppedByUcmKey) == 1; }
void AppsFlyerConsentIntegration::SetStoppedByUcm(bool isStopped) {
  if (isStopped)
    Preferences::Main().SetInt(StoppedByUcmKey, 1);
  else
    Preferences::Main().Delete(StoppedByUcmKey);
  Preferences::Main().Flush();
}

bool AppsFlyerConsentIntegration::Apply(bool hasConsent) {
  if (!DataServices::attribution) {
    ConsentLog::Info("[SDK consent] AppsFlyer: no native bridge on this platform, skipped.");
    return false;
  }
  if (hasConsent) return Resume(*DataServices::attribution);
  Stop(*DataServices::attribution);
  return true;
}
void AppsFlyerConsentIntegration::Stop(IAttributionSdk& sdk) {
  // A stop without the mark is the game's: no mark is set, so a later yes won't undo it. With the
  // mark already there the stop is simply repeated.
  if (!StoppedByUcm() && sdk.IsStopped())
    return ConsentLog::Info("[SDK consent] AppsFlyer is already stopped by the game, UCM leaves it to the game.");
  sdk.Stop(true);
  SetStoppedByUcm(true);
}
bool AppsFlyerConsentIntegration::Resume(IAttributionSdk& sdk) {
  // The mark is stored, so a stop from an earlier run is lifted too. If the SDK isn't initialized
  // yet, lifting is enough and Start is left out.
  if (StoppedByUcm()) {
    sdk.Stop(false);
    SetStoppedByUcm(false);
    if (!sdk.IsInitialized()) return true;
    ConsentLog::Info("[SDK consent] AppsFlyer was stopped by UCM, starting it again.");
    sdk.Start();
    return true;
  }
  if (!sdk.IsStopped()) return true;
  ConsentLog::Info("[SDK consent] AppsFlyer was stopped by the game, UCM doesn't resume it.");
  // False tells the caller that the yes did not take effect, because the stop belongs to the game.
  return false;
}

bool AppsFlyerConsentIntegration::SendToggleEvent(const ToggleEvent& toggleEvent) {
  const auto& sdk = DataServices::attribution;
  const char* obstacle = !sdk || !sdk->IsInitialized() ? "not initialized" : sdk->IsStopped() ? "stopped" : nullptr;
  if (obstacle) {
    ConsentLog::Info("[SDK consent] AppsFlyer is {}, {} can't be sent.", obstacle, ToggleEvent::Name);
    return false;
  }
  sdk->SendEvent(ToggleEvent::Name, toggleEvent.ToTexts());
  return true;
}

// ---- analytics ----
void AppMetricaConsentIntegration::Register() {
  // Static, so the subscription outlives this call; registering again replaces it.
  static Subscription activated;
  if (DataServices::analytics) activated = DataServices::analytics->activated.Subscribe(&OnActivation);
  SdkConsent::Register(Sdk, &Apply, &SendToggleEvent, true);
}

bool AppMetricaConsentIntegration::Apply(bool hasConsent) {
  if (const auto& sdk = DataServices::analytics; sdk && sdk->IsActivated()) {
    sdk->SetDataSendingEnabled(hasConsent);
    return true;
  }
  ConsentLog::Info("[SDK consent] AppMetrica is not activated yet, the consent is applied on activation.");
  return false;
}
void AppMetricaConsentIntegration::OnActivation() {
  // Asked at this moment, so the latest answer counts, even one that changed after Apply returned
  // false. Without an answer the sending is left as it is.
  const auto known = SdkConsent::Known();
  if (!known) return;
  DataServices::analytics->SetDataSendingEnabled(*known);
  ConsentLog::Info("[SDK consent] {} activated, data sending set to {}.", Sdk, ConsentLog::Shown(*known));
}

bool AppMetricaConsentIntegration::SendToggleEvent(const ToggleEvent& toggleEvent) {
  const auto& sdk = DataServices::analytics;
  if (!sdk || !sdk->IsActivated()) {
    ConsentLog::Info("[SDK consent] AppMetrica is not activated, {} can't be sent.", ToggleEvent::Name);
    return false;
  }
  sdk->ReportEvent(ToggleEvent::Name, toggleEvent.ToJson());
  // Sends the buffer right after the report, as a turn-off may follow within two seconds.
  sdk->SendEventsBuffer();
  return true;
}
