#pragma once
#include "services/consent/user_consent_context.h"

ENUM(GdprAction, Skip = 0, ShowWindow = 1, AutoGrant = 2)

// What follows from the rules, the player's country ("": not known) and what he answered before. Who can't be placed
// is asked rather than not, and may say no; only the form on ads needs a known country.
struct ConsentDecision {
  static GdprAction Gdpr(const UcmConfig& config, const std::string& country, GdprConsentState state,
                         int acceptedVersion);
  static bool CanRevokeGdpr(const UcmConfig& config, const std::string& country) {
    return config.gdprRevoke.mode.empty() || config.gdprRevoke.Matches(country, true);
  }
  static bool Cmp(const UcmConfig& config, const std::string& country) { return config.cmp.Matches(country, false); }
  static bool Att(const UcmConfig& config, const std::string& country) { return config.att.Matches(country, true); }
  // Who said no may change his mind anywhere.
  static bool ShowDataCollectionSwitch(bool canRevoke, bool isRevoked, bool isOnline) {
    return isOnline && (canRevoke || isRevoked);
  }
};
