#pragma once
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "engine/platform/files.h"

// The player's small records: whole numbers, floats and texts by key, in one file. They live in memory;
// Flush writes them all at once, and a program that dies meanwhile leaves the file as it was before.
// Main thread only. One running game at a time owns the data folder, see Files::LockDataFolder.
class Preferences {
 public:
  static Preferences& Main();  // preferences.json in the data folder
  explicit Preferences(Files::Path file);
  Preferences(const Preferences&) = delete;
  Preferences& operator=(const Preferences&) = delete;

  // A missing record, and one of another type, read as the fallback.
  int GetInt(std::string_view key, int fallback = 0) const { return Get(key, fallback); }
  float GetFloat(std::string_view key, float fallback = 0) const { return Get(key, fallback); }
  std::string GetText(std::string_view key, std::string fallback = {}) const { return Get(key, std::move(fallback)); }
  bool Has(std::string_view key) const { return records_.contains(key); }

  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
  void Delete(std::string_view key);
  void DeleteAll();

  // On the disk when it returns; costs nothing without changes. A failure is logged, and the next flush
  // tries again.
  void Flush();

 private:
  using Record = std::variant<int, float, std::string>;
  template <class T>
  T Get(std::string_view key, T fallback) const {
    const auto found = records_.find(key);
    const T* value = found == records_.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : fallback;
  }
  void Set(std::string_view key, Record value);
  void Load();
  void SetAside() const;

  Files::Path file_;
  std::map<std::string, Record, std::less<>> records_;
  bool isChanged_ = false;
};
