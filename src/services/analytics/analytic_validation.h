#pragma once
#include <set>

#include "services/analytics/analytics_types.h"

// A check of what events carry, for debug builds: no capital letters, no commas, no "-" but before a digit.
struct AnalyticValidationSettings {
  bool NeedValidateParameters = true;
  std::set<std::string> ParameterKeysForIgnoreValidation;  // told only

  static AnalyticValidationSettings Enabled(std::set<std::string> ignored) { return {true, std::move(ignored)}; }
  static AnalyticValidationSettings Disabled() { return {false, {}}; }
  void ValidateEventParameters(const AnalyticsEvent& event) const;  // throws
};
