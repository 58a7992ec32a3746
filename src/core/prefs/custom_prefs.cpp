#include "core/prefs/custom_prefs.h"

#include "engine/log.h"
#include "engine/platform/preferences.h"

namespace {
Preferences& Store() { return Preferences::Main(); }
void FlushIf(bool isSaveImmediately) {
  if (isSaveImmediately) Store().Flush();
}
}  // namespace

void CustomPrefs::SetInt(const std::string& key, int value, bool isSaveImmediately) {
  Store().SetInt(key, value);
  FlushIf(isSaveImmediately);
}
void CustomPrefs::SetFloat(const std::string& key, float value, bool isSaveImmediately) {
  Store().SetFloat(key, value);
  FlushIf(isSaveImmediately);
}
void CustomPrefs::SetString(const std::string& key, std::string value, bool isSaveImmediately) {
  Store().SetString(key, std::move(value));
  FlushIf(isSaveImmediately);
}
void CustomPrefs::SetBool(const std::string& key, bool value, bool isSaveImmediately) {
  SetInt(key, value ? 1 : 0, isSaveImmediately);
}
void CustomPrefs::SetDouble(const std::string& key, double value, bool isSaveImmediately) {
  SetString(key, fmt::format("{:.17g}", value), isSaveImmediately);
}
void CustomPrefs::SetDateTime(const std::string& key, const DateTime& value, bool isSaveImmediately) {
  SetString(key, std::to_string(value.Packed()), isSaveImmediately);
}

bool CustomPrefs::GetBool(const std::string& key, bool defaultValue) { return GetInt(key, defaultValue ? 1 : 0) == 1; }
int CustomPrefs::GetInt(const std::string& key, int defaultValue) { return Store().GetInt(key, defaultValue); }
float CustomPrefs::GetFloat(const std::string& key, float defaultValue) { return Store().GetFloat(key, defaultValue); }
std::string CustomPrefs::GetString(const std::string& key, const std::string& defaultValue) {
  return Store().GetString(key, defaultValue);
}
double CustomPrefs::GetDouble(const std::string& key, double defaultValue) {
  return NumberFrom<double>(GetString(key)).value_or(defaultValue);
}

DateTime CustomPrefs::GetDateTime(const std::string& key, const DateTime& defaultValue) {
  const auto text = GetString(key);
  if (text.empty()) return defaultValue;
  try {
    if (const auto packed = NumberFrom<std::int64_t>(text)) return DateTime::FromPacked(*packed);
  } catch (const std::invalid_argument&) {
  }
  LogWarning("the record {} holds no date: \"{}\"", key, text);
  return defaultValue;
}

std::string CustomPrefs::EnumText(const EnumTable& table, std::int64_t value) {
  std::string text = table.Name(value);
  if (text.empty()) return std::to_string(value);
  for (auto bar = text.find('|'); bar != std::string::npos; bar = text.find('|', bar)) text.replace(bar, 1, ", ");
  return text;
}
std::optional<std::int64_t> CustomPrefs::EnumValue(const EnumTable& table, const std::string& key,
                                                   const std::string& text) {
  if (text.empty()) return std::nullopt;
  if (const auto number = NumberFrom<std::int64_t>(text)) return number;
  std::int64_t all = 0;
  for (const auto part : std::views::split(text, ',')) {
    std::string_view name(part.begin(), part.end());
    while (name.starts_with(' ')) name.remove_prefix(1);
    const auto value = table.Value(name);
    if (!value) {
      LogWarning("the record {} holds no {}: \"{}\"", key, table.name, text);
      return std::nullopt;
    }
    all |= *value;
  }
  return all;
}

void CustomPrefs::ReadObject(const std::string& key, void* value, const Type& type) {
  const auto text = GetString(key);
  if (text.empty()) return;
  JsonSource source{.file = "the record " + key, .strict = false};
  ReadText(text, value, type, source);
  for (const auto& problem : source.problems) LogWarning("{}", problem);
}

bool CustomPrefs::HasKey(const std::string& key) { return Store().Has(key); }
void CustomPrefs::DeleteKey(const std::string& key) {
  Store().Delete(key);
  Store().Flush();
}
void CustomPrefs::DeleteAll() {
  Store().Clear();
  Store().Flush();
}
void CustomPrefs::Save() { Store().Flush(); }
