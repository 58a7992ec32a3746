/*
 * Puts a cache in memory before the player's preferences. Get asks memory first, and on a miss
 * loads the record or the default and keeps the result there, so the record isn't read again until
 * the path is removed. Set checks the type, writes the record if asked to, and changes memory
 * last, which is when listeners are called.
 */
#pragma once
#include "core/prefs/stored.h"
#include "engine/platform/preferences.h"
#include "toolkit/state/data_state.h"

// The game's one DataState. What isn't in memory is taken from the player's records, under its whole path, and what
// is set may go there too.
class DataStateService {
 public:
  static DataStateService& Instance() {
    static DataStateService service;
    return service;
  }
  template <class T>
  auto Get(const std::string& path, T defaultValue) {  // throws when the record makes no sense
    using Value = DataState::Kept<T>;
    if (const auto value = state_.TryGet<Value>(path)) return *value;
    // The default is kept like a loaded value: after Get("a.b", 5) finds no record, Get("a.b", 7)
    // still returns 5. Listeners of the path hear of this first load too.
    state_.Set(path, Load<Value>(path, std::move(defaultValue)));
    return state_.Get<Value>(path);
  }
  template <class T>
  std::optional<T> TryGet(const std::string& path) const {  // from memory only
    return state_.TryGet<T>(path);
  }
  template <class T>
  void Set(const std::string& path, T value, bool writeToPrefs) {
    const DataState::Kept<T> kept(std::move(value));
    state_.TryGet<DataState::Kept<T>>(path);  // refuses another type before anything is written
    // When saving throws, memory keeps the old value and no listener is called.
    if (writeToPrefs) Save(path, kept);
    state_.Set(path, kept);
  }
  void Remove(const std::string& path) {
    // The record has to go as well, or the next Get would load it again.
    Preferences::Main().Delete(path);
    state_.Remove(path);
  }
  void AddListener(const std::string& valueName, DataState::Callback callback) {
    // Nothing here changes the group, so these listeners all belong to "default".
    state_.AddListener(valueName, std::move(callback));
  }
  void RemoveListener(const std::string& valueName) { state_.RemoveListener(valueName); }

 private:
  template <class T>
  static constexpr bool kIsPlain =
      std::is_same_v<T, bool> || std::is_same_v<T, int> || std::is_same_v<T, float> || std::is_same_v<T, std::string>;

  template <class T>
  static T Load(const std::string& path, T defaultValue) {
    if constexpr (kIsPlain<T>) {
      return Stored<T>(path.c_str(), std::move(defaultValue)).Get();
    } else {
      const std::string text = CustomPrefs::GetString(path);
      // An empty text counts as no record.
      return text.empty() ? defaultValue : Parse<T>(path, text);
    }
  }
  template <class T>
  static T Parse(const std::string& path, const std::string& text) {
    if constexpr (std::is_same_v<T, DateTime>) {
      if (const auto packed = NumberFrom<std::int64_t>(text)) return DateTime::FromPacked(*packed);
      throw std::invalid_argument(path + " holds no date");
    } else {
      JsonSource source{.file = path, .strict = false};
      T value = FromJson<T>(text, source);
      // Throwing here leaves Get before it stores anything, so a bad record doesn't get into
      // memory as a half-filled value.
      source.ThrowProblems();
      return value;
    }
  }
  template <class T>
  static void Save(const std::string& path, const T& value) {
    if constexpr (kIsPlain<T> || std::is_same_v<T, DateTime>)
      Stored<T>(path.c_str()).Set(value);
    else
      CustomPrefs::SetObjectValue(path, value);
  }
  DataState state_;
};
