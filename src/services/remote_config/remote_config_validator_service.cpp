/*
 * Judges a remote text before it is put into a field, and tells what is wrong with it. The
 * constructor registers one rule for every field and one for each mark; Validate runs those that
 * apply and passes each result to Tell, which raises the alert or writes the log. The rules
 * themselves only return a result. Rules for every field come first, since their verdict decides
 * whether the marks are looked at.
 */
#include "services/remote_config/remote_config_validator_service.h"

#include "engine/log.h"

namespace {
using Result = RemoteValidationResult;

std::string Place(const RemoteField& field) { return fmt::format("'{}' ({})", field.name, field.owner); }
bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos; }
Result Missing(const std::string& rule, const RemoteField& field) {
  return {false, MessageType::Alert, "Missing Required Value",
          fmt::format("[{}] The remote config value for {} is required but was null or empty.", rule, Place(field))};
}

// Every field needs a value, and a list or an object needs one that can be read. A verdict on such a text is
// remembered, so that it is told once.
class RemoteJsonAutoValidator {
 public:
  static constexpr auto kName = "RemoteJsonAutoValidator";
  // A list or object is read once for each pair of type and text. When the same faulty text comes
  // again, the remembered false is returned with no message type, so it is still refused but Tell
  // stays silent.
  Result operator()(const RemoteField& field, const std::string& value) {
    if (IsBlank(value)) return Missing(kName, field);
    if (!field.type.IsCompound()) return {};
    const auto [verdict, isNew] = verdicts_.try_emplace({&field.type, value}, true);
    if (!isNew) return {verdict->second};
    // The trial goes into a new object of the field's type, so that a faulty text can't leave the
    // real field half read.
    const auto scratch = field.type.make();
    JsonSource source{.file = "remote value", .strict = false};
    ReadRemote(value, {field.name, field.owner, scratch.get(), field.type, field.marks}, source);
    if (source.problems.empty()) return {};
    verdict->second = false;
    return {false, MessageType::Alert, "Invalid JSON Format",
            fmt::format("[{}] Failed to deserialize JSON for member {}.\nError: {}", kName, Place(field),
                        source.problems.front())};
  }

 private:
  std::map<std::pair<const Type*, std::string>, bool> verdicts_;
};

// Serves both limits; mark tells which one to compare. The limits themselves are allowed: with a
// minimum of 1, "1" passes and "0.5" is refused. A limit on a field that isn't a number refuses
// whatever text comes, and as an Error it goes to the log without an alert.
Result CheckLimit(RemoteMark mark, const RemoteField& field, const std::string& value) {
  const auto rule = NameOf(mark);
  if (IsBlank(value)) return Missing(rule, field);
  if (field.type.kind != Kind::Integer && field.type.kind != Kind::Real)
    return {false, MessageType::Error, "Invalid Target Type",
            fmt::format("[{}] Can only be applied to numeric types. Found '{}' on member {}.", rule,
                        NameOf(field.type.kind), Place(field))};
  const auto number = RemoteNumber(value);
  if (!number)
    return {false, MessageType::Alert, "Invalid Value Format",
            fmt::format("[{}] Failed to parse value '{}' for member {}. Expected a numeric value.", rule,
                        Printable(value), Place(field))};
  if (mark == RemoteMark::RemoteMinAttribute && *number < field.marks.min)
    return {false, MessageType::Alert, "Value Below Minimum",
            fmt::format("[{}] Value '{}' for member {} is below the minimum allowed: {}.", rule, *number, Place(field),
                        field.marks.min)};
  if (mark == RemoteMark::RemoteMaxAttribute && *number > field.marks.max)
    return {false, MessageType::Alert, "Value Exceeds Maximum",
            fmt::format("[{}] Value '{}' for member {} exceeds the maximum allowed: {}.", rule, *number, Place(field),
                        field.marks.max)};
  return {};
}

// Compares texts exactly, so "b" doesn't pass where "B" is allowed. An entry with an empty text
// stands for its number.
Result CheckOneOf(const RemoteField& field, const std::string& value) {
  const auto rule = NameOf(RemoteMark::RemoteOneOfAttribute);
  if (IsBlank(value)) return Missing(rule, field);
  std::string all;
  for (const auto& allowed : field.marks.oneOf) {
    const auto text = allowed.text.empty() ? fmt::format("{}", allowed.number) : std::string(allowed.text);
    if (text == value) return {};
    all += (all.empty() ? "" : ", ") + text;
  }
  return {false, MessageType::Alert, "Disallowed Value",
          fmt::format("[{}] Value '{}' is not permitted for member {}. Expected one of: {}.", rule, Printable(value),
                      Place(field), all)};
}

// A limit that isn't finite counts as not set, so infinity is the way to say that a field has no
// minimum or maximum.
bool Has(const Marks& marks, RemoteMark mark) {
  if (mark == RemoteMark::RemoteMinAttribute) return std::isfinite(marks.min);
  if (mark == RemoteMark::RemoteMaxAttribute) return std::isfinite(marks.max);
  return marks.oneOf.size() > 0;
}
}  // namespace

RemoteConfigValidatorService::RemoteConfigValidatorService(Alert sendAlert) : sendAlert_(std::move(sendAlert)) {
  RegisterAuto(RemoteJsonAutoValidator::kName, RemoteJsonAutoValidator());
  for (const auto mark : {RemoteMark::RemoteMinAttribute, RemoteMark::RemoteMaxAttribute})
    Register(mark, [mark](const auto& field, const auto& value) { return CheckLimit(mark, field, value); });
  Register(RemoteMark::RemoteOneOfAttribute, CheckOneOf);
}

// Keeps the first validator of a name and drops the new one, unlike Register, where the new one
// takes the place of the old. Both log a warning then.
RemoteConfigValidatorService& RemoteConfigValidatorService::RegisterAuto(const std::string& name, Validator validator) {
  if (!autoValidators_.try_emplace(name, std::move(validator)).second)
    LogWarning("[RemoteConfigs]: Validator '{}' is already registered.", name);
  return *this;
}
RemoteConfigValidatorService& RemoteConfigValidatorService::Register(RemoteMark mark, Validator validator) {
  if (!validators_.insert_or_assign(mark, std::move(validator)).second)
    LogWarning("[RemoteConfigs]: Validator for {} is already registered.", NameOf(mark));
  return *this;
}

// The rules for every field all run, then those of the marks in the order of the enumeration.
// Without validateAll the first refusal ends the marks. Take an empty text for a field with a
// minimum: the first rule refuses it, and that is the only alert; with validateAll CheckLimit runs
// too and tells a second one.
bool RemoteConfigValidatorService::Validate(const RemoteField& field, const std::string& value,
                                            bool validateAll) const {
  bool isValid = true;
  for (const auto& [name, validate] : autoValidators_) isValid &= Tell(field, validate(field, value));
  for (const auto& [mark, validate] : validators_)
    if ((isValid || validateAll) && Has(field.marks, mark)) isValid &= Tell(field, validate(field, value));
  return isValid;
}
// A result of type None is passed on without a word, even when it is a refusal; the remembered
// verdicts rely on this.
bool RemoteConfigValidatorService::Tell(const RemoteField& field, const RemoteValidationResult& result) const {
  const auto text = fmt::format("{}\nConfig: {}", result.Message, field.marks.remote);
  if (result.Type == MessageType::Alert) sendAlert_(result.Title, text);
  if (result.Type == MessageType::Error) LogError("[RemoteConfigs]: {}\n{}", result.Title, text);
  return result.Result;
}
