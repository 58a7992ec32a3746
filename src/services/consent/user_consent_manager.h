#pragma once
#include "services/consent/consent_steps.h"
#include "services/consent/texts/user_consent_localization.h"
#include "services/consent/toggle_event.h"

class GDPRWindowController;
class PrivacySettingsWindowController;
struct UserConsentSettings;

// Whether the player agrees to the collection of data: asks at the start where the rules say so, remembers the
// answer, hands it to every service that collects, and lets him change it in the settings.
class UserConsentManager {
 public:
  static constexpr auto ManagerVersion = "7.1.0", UmpVersion = "10.3.0";
  static UserConsentManager& Instance();
  UserConsentManager();
  static void CheckSteps(const std::vector<ConsentStep>& steps);  // throws when their order makes no sense

  // Asks what has to be asked. Always ends, except that a player may take his time with the window.
  void StartFlow(std::function<void()> onFlowFinished, bool isGpp);
  bool IsFlowFinished() const { return isFlowFinished_; }
  Event<> FlowFinished;
  std::function<void(const std::string& step)> UcmStepFinishedCallback;

  // The stored answer, right at any time.
  bool GdprConsent() const { return context_.GdprConsent(); }
  bool IsGdprAnswered() const { return context_.GdprEverAnswered(); }
  bool IsGdprConsentRevoked() const { return context_.GdprState() == GdprConsentState::Revoked; }
  bool CanRevokeGdprConsent();
  void GrantGdprConsent();
  void RevokeGdprConsent();
  void RemoveConsent();            // as if he had never been asked, but for a no
  Event<bool> GdprConsentChanged;  // after the services that collect have heard of it

  // The event "data_collection_toggle": who sends it by himself, and what the game adds to it.
  std::vector<std::string> DataCollectionToggleSdks() const;
  int AddDataCollectionToggleParameters(AddParameters addParameters);  // what Remove takes
  void RemoveDataCollectionToggleParameters(int id);
  void CollectDataCollectionToggleParameters(AnalyticsParameters& parameters) const;

  // ---- windows ----
  Task<> ShowGdprWindow(bool fromSettings, std::string languageCode);  // until it is closed
  bool CloseGdprWindow();                                              // only one opened from the settings
  bool LastGdprWindowAccepted() const { return lastGdprWindowAccepted_; }

  Task<> ShowPrivacySettings(std::string languageCode = "");  // until it is closed
  bool IsPrivacySettingsShown() const { return bool(activePrivacySettings_); }
  bool ClosePrivacySettings();
  std::string GetPrivacySettingsButtonText() const;

  // ---- the platform's form on ads ----
  bool NeedShowCmpButton() const;
  bool CmpIsReadyButNotShown() const;
  Task<> ShowCmpFromSettings();
  Task<> TryShowCmpIfNeverShown();
  const UserConsentLocalization& Localization() const { return localization_; }

  // ---- tracking, which desktops always allow ----
  Task<> ShowAtt();
  void CheckATTStatus(const std::function<void(ATTManagerAuthorizationStatus)>& statusCallback) const;

 private:
  Task<> RunFlow(std::function<void()> onFlowFinished);
  Task<> RunSteps();
  Task<> LoadConfigAndRegion();
  void OnConsentChanged(bool hasConsent);
  void OnGdprWindowClosed(bool accepted);
  AddParameters GameParameters() const;
  UserConsentSettings& Settings() const { return *settings_; }

  UserConsentSettings* settings_;
  UserConsentLocalization localization_;
  UserConsentContext context_{ManagerVersion};
  Subscription contextChanged_;
  std::vector<std::pair<int, AddParameters>> toggleParameters_;
  int lastToggleParameters_ = 0;
  bool isFlowFinished_ = false;

  Ref<GDPRWindowController> activeGdprWindow_;
  bool activeGdprWindowFromSettings_ = false, lastGdprWindowAccepted_ = false;
  Ref<PrivacySettingsWindowController> activePrivacySettings_;
};
