#pragma once
#include <functional>
#include <map>
#include <variant>

#include "services/analytics/analytics_sender_service.h"

using AddParameters = std::function<void(AnalyticsParameters&)>;  // what the game itself has to tell

// The event "data_collection_toggle": the player's new answer and what the game adds, in the form of each service.
class ToggleEvent {
 public:
  static constexpr auto Name = "data_collection_toggle", ValueName = "value";
  static constexpr std::size_t FirebaseMaxParameters = 25;
  using Value = std::variant<std::string, std::int64_t, double>;

  static ToggleEvent Create(bool hasConsent, const AddParameters& addParameters);
  explicit ToggleEvent(bool hasConsent) : parameters_{{ValueName, std::string(hasConsent ? "true" : "false")}} {}

  bool HasConsent() const { return ValueText() == "true"; }
  const std::string& ValueText() const { return std::get<std::string>(parameters_.front().second); }
  const std::vector<std::pair<std::string, Value>>& Parameters() const { return parameters_; }

  std::map<std::string, std::string> ToTexts() const;
  std::string ToJson() const;
  AnalyticsParameters ToAppServices() const;  // it takes 25, with plain names

 private:
  void Add(const std::string& name, const AnalyticsParameters& value);
  std::vector<std::pair<std::string, Value>> parameters_;  // the answer comes first
};
