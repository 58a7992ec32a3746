/*
 * Passes each call on to the main preferences, where the keys are used as they are, without a
 * prefix.
 */
#include "toolkit/storage/key_value_storage.h"

#include "engine/platform/preferences.h"

std::optional<std::string> PrefsStorage::Find(const std::string& key) const {
  const auto& preferences = Preferences::Main();
  return preferences.Has(key) ? std::optional(preferences.GetString(key)) : std::nullopt;
}
void PrefsStorage::Set(const std::string& key, const std::string& value) { Preferences::Main().SetString(key, value); }
bool PrefsStorage::Remove(const std::string& key) {
  // Asked before Delete, because afterwards the answer would be lost.
  const bool isThere = Preferences::Main().Has(key);
  Preferences::Main().Delete(key);
  return isThere;
}
void PrefsStorage::Save() { Preferences::Main().Flush(); }
