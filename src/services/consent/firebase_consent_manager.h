#pragma once
#include "services/consent/toggle_event.h"

// The consent's way to the app services: four signals from the steps of the flow, the switch of their collection, and
// the event of a change. What comes while they start is tried again each second, for a minute.
struct FirebaseConsentManager {
  static constexpr auto FirebaseSdk = "Firebase Analytics";
  static constexpr auto PurposesKey = "IABTCF_PurposeConsents";  // "1001": the first and the fourth purpose
  static constexpr int MaxRetryAttempts = 60;

  static void RegisterSdkConsent();
  static void SetConsent(bool granted) { SetConsentSignals(granted, granted, granted, granted); }
  static void SetConsentSignals(bool analyticsStorage, bool adStorage, bool adUserData, bool adPersonalization);
  static void ApplyConsentFromUmp();  // what the player chose in the platform's form
  static bool SetAnalyticsCollectionEnabled(bool enabled);
  static bool LogToggleEvent(const ToggleEvent& toggleEvent);
};
