#pragma once
#include "core/util/date_time.h"
#include "engine/reflect/json.h"

// The typed face of the preferences: all of the player's state is read and written through it, at once
// and without a cache. Writers reach the disk only with `isSaveImmediately`, on Save and on every
// deletion. What can't be read gives the default and a line in the log.
namespace CustomPrefs {
void SetBool(const std::string& key, bool value, bool isSaveImmediately = false);  // as 1 and 0
void SetInt(const std::string& key, int value, bool isSaveImmediately = false);
void SetFloat(const std::string& key, float value, bool isSaveImmediately = false);
void SetDouble(const std::string& key, double value, bool isSaveImmediately = false);  // as text with 17 digits
void SetDateTime(const std::string& key, const DateTime& value, bool isSaveImmediately = false);  // as its packed form
void SetString(const std::string& key, std::string value, bool isSaveImmediately = false);

bool GetBool(const std::string& key, bool defaultValue = false);  // only 1 is true
int GetInt(const std::string& key, int defaultValue = 0);
float GetFloat(const std::string& key, float defaultValue = 0);
double GetDouble(const std::string& key, double defaultValue = 0);
DateTime GetDateTime(const std::string& key, const DateTime& defaultValue = {});
std::string GetString(const std::string& key, const std::string& defaultValue = "");

// By the member's name; several flags are joined by ", ".
std::string EnumText(const EnumTable& table, std::int64_t value);
std::optional<std::int64_t> EnumValue(const EnumTable& table, const std::string& key, const std::string& text);
template <class E>
void SetEnumValue(const std::string& key, E value, bool isSaveImmediately = false) {
  SetString(key, EnumText(TableOf(value), static_cast<std::int64_t>(value)), isSaveImmediately);
}
template <class E>
E GetEnumValue(const std::string& key, E defaultValue) {
  const auto value = EnumValue(TableOf(defaultValue), key, GetString(key));
  return value ? static_cast<E>(*value) : defaultValue;
}

// Any reflected class, list or map, as JSON. A member that is missing or can't be read keeps its default.
template <class T>
void SetObjectValue(const std::string& key, const T& value, bool saveImmediately = false) {
  SetString(key, ToJson(value), saveImmediately);
}
void ReadObject(const std::string& key, void* value, const Type& type);
template <class T>
T GetObjectValue(const std::string& key, T value = {}) {
  ReadObject(key, &value, TypeOf<T>());
  return value;
}

bool HasKey(const std::string& key);
void DeleteKey(const std::string& key);
void DeleteAll();
void Save();
}  // namespace CustomPrefs
