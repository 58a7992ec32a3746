#pragma once
#include "services/consent/sdk_consent.h"

class IAttributionSdk;

// Stops the attribution service at a no, and resumes it only if it was stopped here: the game may have reasons of
// its own.
struct AppsFlyerConsentIntegration {
  static constexpr auto Sdk = "AppsFlyer", StoppedByUcmKey = "ucm_appsflyer_stopped";
  static void Register();
  static bool Apply(bool hasConsent);
  static bool SendToggleEvent(const ToggleEvent& toggleEvent);
  static bool StoppedByUcm();  // also by an earlier run

 private:
  static void SetStoppedByUcm(bool isStopped);
  static void Stop(IAttributionSdk& sdk);
  static bool Resume(IAttributionSdk& sdk);
};

// Switches the sending of the analytics service, at once or when it is activated.
struct AppMetricaConsentIntegration {
  static constexpr auto Sdk = "AppMetrica";
  static void Register();
  static bool Apply(bool hasConsent);
  static bool SendToggleEvent(const ToggleEvent& toggleEvent);

 private:
  static void OnActivation();
};
