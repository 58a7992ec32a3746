/*
 * Checks the values of an event's parameters as text and throws at a bad one, unless its key is on
 * the ignore list, in which case it is logged.
 */
#include "services/analytics/analytic_validation.h"

#include "engine/log.h"

namespace {
bool IsValid(const std::string& text) {
  for (std::size_t i = 0; i < text.size(); ++i) {
    // The blank after the last character makes a trailing "-" invalid: "-5" passes, "a-b" and "5-"
    // don't.
    const char c = text[i], next = i + 1 < text.size() ? text[i + 1] : ' ';
    if ((c >= 'A' && c <= 'Z') || c == ',' || (c == '-' && !(next >= '0' && next <= '9'))) return false;
  }
  return true;
}
}  // namespace

void AnalyticValidationSettings::ValidateEventParameters(const AnalyticsEvent& event) const {
  if (!NeedValidateParameters) return;
  for (const auto& [key, value] : event.Parameters.items()) {
    // Other types are checked as JSON text, so an array such as [1,2] fails for its comma.
    const auto text = value.is_string() ? value.get<std::string>() : value.is_null() ? "" : value.dump();
    if (IsValid(text)) continue;
    const auto message = fmt::format("Event '{}' parameter '{}' has invalid value '{}'", event.EventName, key, text);
    if (!ParameterKeysForIgnoreValidation.contains(key)) throw std::logic_error("[AnalyticsAggregator] " + message);
    return LogInfo("[AnalyticsAggregator] [Ignore] {}", message);
  }
}
