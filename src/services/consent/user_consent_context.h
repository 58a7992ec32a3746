#pragma once
#include "engine/reflect/enum.h"
#include "engine/scene/event.h"
#include "services/consent/ucm_config.h"

ENUM(GdprConsentState, None = 0, Granted = 1, AutoGranted = 2, Revoked = 3)
constexpr bool IsConsent(GdprConsentState state) {
  return state == GdprConsentState::Granted || state == GdprConsentState::AutoGranted;
}
ENUM(CmpConsentStatus, Unknown = 0, NotRequired = 1, Required = 2, Obtained = 3)

// What the steps of consent share in this run, and the player's answers, which survive it. Every answer is on the
// disk before anybody hears of it.
class UserConsentContext {
 public:
  static constexpr auto PrefsConsentKey = "cons", PrefsTermsPrivacyVersion = "constpver",
                        PrefsGdprStateKey = "ucm_gdpr_state", PrefsAttKey = "consatt", PrefsCmpKey = "conscmp",
                        PrefsUcmVersion = "consver";
  explicit UserConsentContext(std::string version) : version_(std::move(version)) {}

  std::string CountryCode;  // "": not known
  Event<bool> GdprConsentChanged;
  GdprConsentState GdprStateBeforeChange = GdprConsentState::None;
  CmpConsentStatus CmpStatus = CmpConsentStatus::Unknown;
  bool CmpInitializationError = false;  // the platform failed somehow in this run
  bool IsGpp = false;
  bool IsAttShownThisTime = false, IsGdprShownThisTime = false, IsCmpShownThisTime = false;

  const UcmConfig& Config();
  void SetConfig(UcmConfig config) { config_ = std::move(config); }

  static GdprConsentState LoadGdprState();  // also what earlier versions stored
  GdprConsentState GdprState() const { return LoadGdprState(); }
  bool GdprEverAnswered() const { return GdprState() != GdprConsentState::None; }
  bool GdprConsent() const { return IsConsent(GdprState()); }
  void SetGdprConsent(bool hasConsent);
  int GdprAcceptedVersion() const;
  void SetGdprGranted(int termsPrivacyVersion) { WriteGdprState(GdprConsentState::Granted, termsPrivacyVersion); }
  void SetGdprAutoGranted(int termsPrivacyVersion) {
    WriteGdprState(GdprConsentState::AutoGranted, termsPrivacyVersion);
  }
  void SetGdprRevoked() { WriteGdprState(GdprConsentState::Revoked, 0); }

  bool CmpEverShown() const;  // the platform's form was answered within the last 30 days
  void SetCmpAnswered();
  void ResetCmpAnswered();
  bool AttEverAnswered() const;
  void SetAttAnswered();
  void SaveVersionOfUcmAsCurrent();

 private:
  void WriteGdprState(GdprConsentState state, int termsPrivacyVersion);

  std::string version_;
  std::optional<UcmConfig> config_;
};
