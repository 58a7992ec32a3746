/*
 * Keeps the player's records in memory and stores them as one JSON object in the data folder. The
 * constructor reads the file once; Set, Delete and Clear change only the memory and mark it as
 * changed, and nothing reaches the disk before Flush.
 */
#include "engine/platform/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/log.h"
#include "engine/platform/files.h"
#include "engine/reflect/json.h"

Preferences& Preferences::Main() {
  // The path is fixed at the first call, so another data folder must be chosen before that.
  static Preferences preferences(Files::DataFolder() / "preferences.json");
  return preferences;
}

Preferences::Preferences(std::string file) : file_(std::move(file)) {
  if (!std::filesystem::exists(file_)) return;
  // Outside the try: a file that can't be read throws to the caller and stays in place, while one
  // that can't be parsed is set aside.
  const auto text = Files::Read(file_);
  try {
    Parse(text);
  } catch (const std::exception& e) {
    LogError("the preferences are damaged ({}); they are kept as {} and the game starts anew", e.what(),
             Files::SetAside(file_).string());
  }
}

void Preferences::Parse(const std::string& text) {
  const auto json = ParseJson(text);
  for (const auto& [key, value] : json.get_ref<const nlohmann::json::object_t&>()) {
    // Each value is judged alone, so one bad entry doesn't cost the others. Whole numbers must fit
    // an int. The extra test for unsigned ones is needed because 18446744073709551615 would turn
    // into -1 as a signed number and pass.
    if (value.is_string())
      records_[key] = value.get<std::string>();
    else if (value.is_null())
      records_[key] = std::numeric_limits<float>::quiet_NaN();  // JSON has no other way
    else if (value.is_number_integer() && std::in_range<int>(value.get<std::int64_t>()) &&
             !(value.is_number_unsigned() && value.get<std::uint64_t>() > INT_MAX))
      records_[key] = value.get<int>();
    else if (value.is_number_float() && std::abs(value.get<double>()) <= std::numeric_limits<float>::max())
      records_[key] = value.get<float>();
    else
      LogError("the preference \"{}\" is damaged and counts as missing: {}", key,
               Printable(value.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace)));
  }
}

void Preferences::Set(const std::string& key, Record value) {
  const auto [found, isNew] = records_.try_emplace(key, value);
  // Setting an equal value again causes no write. NaN equals nothing, so setting it counts as a
  // change each time.
  if (!isNew && found->second == value) return;
  found->second = std::move(value);
  isChanged_ = true;
}
void Preferences::Delete(const std::string& key) { isChanged_ |= records_.erase(key) > 0; }
void Preferences::Clear() {
  isChanged_ |= !records_.empty();
  records_.clear();
}

void Preferences::Flush() {
  if (!isChanged_) return;
  nlohmann::json json = nlohmann::json::object();
  for (const auto& [key, record] : records_) {
    if (const auto* text = std::get_if<std::string>(&record))
      json[key] = *text;
    else if (const auto* real = std::get_if<float>(&record))
      json[key] = ShortestDouble(*real);
    else
      json[key] = std::get<int>(record);
  }
  try {
    // Invalid UTF-8 is replaced, since by default the library would throw and nothing would be
    // saved.
    Files::WriteAtomically(file_, json.dump(1, ' ', false, nlohmann::json::error_handler_t::replace));
    // Reset only after a successful write, so a failed one is tried again at the next Flush.
    isChanged_ = hasFailed_ = false;
  } catch (const std::exception& e) {
    // Logs the first of several failures in a row, not each of them.
    if (!std::exchange(hasFailed_, true)) LogError("the preferences could not be written: {}", e.what());
  }
}
