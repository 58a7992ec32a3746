/*
 * Decides from the country, the stored consent and the accepted version of the terms whether to
 * ask, grant silently or do nothing.
 */
#include "services/consent/consent_decision.h"

GdprAction ConsentDecision::Gdpr(const UcmConfig& config, const std::string& country, GdprConsentState state,
                                 int acceptedVersion) {
  const bool isUpToDate = acceptedVersion >= config.termsPrivacyVersion;
  const auto ask = config.gdpr.Matches(country, true) ? GdprAction::ShowWindow : GdprAction::AutoGrant;
  switch (state) {
    case GdprConsentState::None:
      return ask;
    case GdprConsentState::Granted:
      return isUpToDate ? GdprAction::Skip : ask;
    case GdprConsentState::AutoGranted:
      // A silent grant ends when the country now requires the window, even if the version is
      // current.
      return isUpToDate && ask == GdprAction::AutoGrant ? GdprAction::Skip : ask;
    case GdprConsentState::Revoked:
      break;
  }
  const bool isLeftAlone = config.gdpr.IsNone() || config.gdprNoWindowAfterRevoke.Matches(country, false);
  return isLeftAlone ? GdprAction::Skip : GdprAction::ShowWindow;
}
