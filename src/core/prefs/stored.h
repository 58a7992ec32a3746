/*
 * Ties one preference key to a C++ type, so that a member can be used like a plain variable while
 * only its key and default are held in memory. Conversion and the operators go through Get and
 * Set, which pick the CustomPrefs call at compile time. No write here asks for an immediate save.
 */
#pragma once
#include "core/prefs/custom_prefs.h"

// A value that lives in the preferences: every read and write goes there.
//
//   Stored<int> MatchesFinished{"matches_finished"};
//   record.MatchesFinished += 1;
template <class T>
class Stored {
 public:
  // Keeps the pointer, not the text: the key must outlive the object, as a literal does.
  explicit Stored(const char* key, T defaultValue = {}) : key_(key), default_(std::move(defaultValue)) {}
  Stored(const Stored&) = delete;

  T Get() const {
    if constexpr (std::is_same_v<T, bool>)
      return CustomPrefs::GetBool(key_, default_);
    else if constexpr (std::is_same_v<T, int>)
      return CustomPrefs::GetInt(key_, default_);
    else if constexpr (std::is_same_v<T, float>)
      return CustomPrefs::GetFloat(key_, default_);
    else if constexpr (std::is_same_v<T, DateTime>)
      return CustomPrefs::GetDateTime(key_, default_);
    else if constexpr (std::is_same_v<T, std::string>)
      return CustomPrefs::GetString(key_, default_);
    else
      return static_cast<T>(CustomPrefs::GetInt(key_, static_cast<int>(default_)));  // an enumeration by its value
  }
  // The branches must match those of Get, or a value would be written in one form and read in
  // another.
  void Set(const T& value) const {
    if constexpr (std::is_same_v<T, bool>)
      CustomPrefs::SetBool(key_, value);
    else if constexpr (std::is_same_v<T, int>)
      CustomPrefs::SetInt(key_, value);
    else if constexpr (std::is_same_v<T, float>)
      CustomPrefs::SetFloat(key_, value);
    else if constexpr (std::is_same_v<T, DateTime>)
      CustomPrefs::SetDateTime(key_, value);
    else if constexpr (std::is_same_v<T, std::string>)
      CustomPrefs::SetString(key_, value);
    else
      CustomPrefs::SetInt(key_, static_cast<int>(value));
  }
  const char* Key() const { return key_; }
  operator T() const { return Get(); }
  const Stored& operator=(const T& value) const {
    Set(value);
    return *this;
  }
  // With 4 stored, adding 1 reads 4 and writes 5; a missing key counts from the default.
  const Stored& operator+=(const T& value) const { return *this = Get() + value; }

 private:
  const char* key_;
  T default_;
};
