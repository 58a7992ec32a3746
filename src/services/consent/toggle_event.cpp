/*
 * Builds the event that tells of the player's consent and writes it in three forms. Create lets
 * the game fill a JSON object, then Add turns its entries into plain values and appends them to
 * parameters_. ToTexts, ToJson and ToAppServices read that list without changing it, so they can
 * be called in any order. A standard exception from the game's callback or from converting a value
 * is logged and costs parameters, not the event.
 */
#include "services/consent/toggle_event.h"

#include "core/util/strings.h"
#include "services/consent/consent_log.h"
#include "services/consent/ucm_config.h"

namespace {
// A float among doubles shows by its digits: 0.10000000149011612 was 0.1f, and is told as 0.1.
double WithoutWidening(double value) {
  const auto narrow = static_cast<float>(value);
  // Equal after the trip through float means that nothing was lost on it, and fmt then gives the
  // shortest digits of the float. A true double 0.1 changes on that trip and is kept as it is.
  return static_cast<double>(narrow) == value ? std::stod(fmt::format("{}", narrow)) : value;
}
ToggleEvent::Value Normalized(const AnalyticsParameters& value) {
  if (value.is_string()) return value.get<std::string>();
  if (value.is_boolean()) return std::string(value.get<bool>() ? "true" : "false");
  // Must come before the integer test, which also holds for unsigned numbers: 9223372036854775808
  // would turn negative as a signed number and is kept as text instead.
  if (value.is_number_unsigned() && value.get<std::uint64_t>() > std::uint64_t{INT64_MAX}) return value.dump();
  if (value.is_number_integer()) return value.get<std::int64_t>();
  if (!value.is_number_float()) return value.dump();
  const auto number = value.get<double>();
  // JSON has no such numbers; as texts they get quotes in ToJson.
  if (std::isnan(number)) return "NaN";
  if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
  return WithoutWidening(number);
}
std::string TextOf(const ToggleEvent::Value& value) {
  return std::visit([](const auto& v) { return fmt::format("{}", v); }, value);
}

std::string Quoted(const std::string& text) {
  std::string quoted = "\"";
  for (const char c : text) {
    if (c == '\t')
      quoted += "\\t";
    else if (c == '\n')
      quoted += "\\n";
    else if (c == '\r')
      quoted += "\\r";
    else if (c == '"' || c == '\\')
      quoted += {'\\', c};
    else if (c >= 0 && c < ' ')
      quoted += fmt::format("\\u{:04x}", static_cast<int>(c));
    else
      quoted += c;
  }
  return quoted + '"';
}

bool IsAppServicesName(const std::string& name) {
  const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
  return !name.empty() && name.size() <= 40 && isLetter(name.front()) &&
         std::ranges::all_of(name, [&](char c) { return isLetter(c) || (c >= '0' && c <= '9') || c == '_'; }) &&
         !name.starts_with("firebase_") && !name.starts_with("google_") && !name.starts_with("ga_");
}
}  // namespace

ToggleEvent ToggleEvent::Create(bool hasConsent, const AddParameters& addParameters) {
  ToggleEvent event(hasConsent);
  if (!addParameters) return event;
  auto parameters = AnalyticsParameters::object();
  try {
    addParameters(parameters);
  } catch (const std::exception& e) {
    ConsentLog::Error("[SDK consent] The game's parameters failed, the event is sent without them: {}", e.what());
    return event;
  }
  // Reached only when the callback has returned, so one that throws halfway leaves none of its
  // parameters behind.
  for (const auto& [name, value] : parameters.items()) event.Add(name, value);
  return event;
}
void ToggleEvent::Add(const std::string& name, const AnalyticsParameters& value) {
  if (name.empty() || value.is_null()) return;
  if (Lowered(name) == ValueName) {
    ConsentLog::Warning("[SDK consent] The parameter {} of {} is set by UCM: the game's value is ignored.", name, Name);
    return;
  }
  try {
    // Arrays and objects are kept as their JSON text, and dump throws when they hold text that
    // isn't valid UTF-8. Then this one parameter is skipped and the others stay.
    parameters_.emplace_back(name, Normalized(value));
  } catch (const std::exception& e) {
    ConsentLog::Error("[SDK consent] The parameter {} of {} can't be converted and is skipped: {}", name, Name,
                      e.what());
  }
}

std::map<std::string, std::string> ToggleEvent::ToTexts() const {
  std::map<std::string, std::string> texts;
  for (const auto& [name, value] : parameters_) texts[name] = TextOf(value);
  return texts;
}
std::string ToggleEvent::ToJson() const {
  std::string json;
  for (const auto& [name, value] : parameters_) {
    const auto* text = std::get_if<std::string>(&value);
    // The opening brace comes with the first parameter, so the list must not be empty here.
    // Numbers stand bare, texts in quotes.
    json += (json.empty() ? "{" : ",") + Quoted(name) + ":" + (text ? Quoted(*text) : TextOf(value));
  }
  return json + "}";
}
AnalyticsParameters ToggleEvent::ToAppServices() const {
  auto parameters = AnalyticsParameters::object();
  for (const auto& [name, value] : parameters_) {
    if (!IsAppServicesName(name)) {
      ConsentLog::Warning(
          "[SDK consent] {} isn't a valid Firebase Analytics parameter name (up to 40 letters, digits and underscores, "
          "starting with a letter, without the firebase_, google_ and ga_ prefixes): Firebase gets {} without it.",
          name, Name);
      continue;
    }
    // Counts what has been accepted: names refused above don't use up a place.
    if (parameters.size() == FirebaseMaxParameters) {
      ConsentLog::Warning("[SDK consent] {} has more than {} parameters: Firebase Analytics gets the first {}.", Name,
                          FirebaseMaxParameters, FirebaseMaxParameters);
      break;
    }
    // The value goes over in the type it is held in, so a number stays a number, unlike in
    // ToTexts.
    std::visit([&, &key = name](const auto& v) { parameters[key] = v; }, value);
  }
  return parameters;
}
