#include "engine/platform/preferences.h"

#include "engine/log.h"
#include "engine/reflect/type.h"

Preferences& Preferences::Main() {
  static Preferences preferences(Files::DataFolder() / "preferences.json");
  return preferences;
}

Preferences::Preferences(Files::Path file) : file_(std::move(file)) {
  std::error_code error;
  if (!std::filesystem::exists(file_, error)) return;
  try {
    Load();
  } catch (const std::exception& e) {
    LogError("the preferences are damaged: {}", e.what());
    records_.clear();
    SetAside();
  }
}

// One object of plain values: 3 is a whole number, 3.0 a float.
void Preferences::Load() {
  const auto json = nlohmann::json::parse(Files::Read(file_));
  for (const auto& [key, value] : json.get_ref<const nlohmann::json::object_t&>()) {
    if (value.is_number_integer()) {
      records_[key] = value.get<int>();
    } else if (value.is_number_float()) {
      records_[key] = value.get<float>();
    } else if (!value.is_null()) {  // null was a float without a value
      records_[key] = value.get<std::string>();
    }
  }
}

void Preferences::SetAside() const {
  Files::Path aside;
  for (int i = 1; aside.empty() || std::filesystem::exists(aside); ++i)
    aside = file_.string() + ".damaged" + std::to_string(i);
  std::error_code error;
  std::filesystem::rename(file_, aside, error);
  if (error) return LogError("they can't be set aside: {}", error.message());
  LogError("they were set aside as {}; the game starts afresh", aside.string());
}

void Preferences::Set(std::string_view key, Record value) {
  const auto found = records_.find(key);
  if (found != records_.end() && found->second == value) return;
  isChanged_ = true;
  if (found != records_.end()) {
    found->second = std::move(value);
  } else {
    records_.emplace(key, std::move(value));
  }
}
void Preferences::Delete(std::string_view key) {
  const auto found = records_.find(key);
  if (found == records_.end()) return;
  records_.erase(found);
  isChanged_ = true;
}
void Preferences::DeleteAll() {
  isChanged_ = isChanged_ || !records_.empty();
  records_.clear();
}

void Preferences::Flush() {
  if (!isChanged_) return;
  nlohmann::json json = nlohmann::json::object();
  for (const auto& [key, record] : records_) {
    if (const auto* real = std::get_if<float>(&record)) {
      json[key] = ShortestDouble(*real);
    } else {
      std::visit([&](const auto& value) { json[key] = value; }, record);
    }
  }
  try {
    // Bytes that are no text must not keep everything else from being saved.
    Files::WriteAtomically(file_, json.dump(1, ' ', false, nlohmann::json::error_handler_t::replace));
    isChanged_ = false;
  } catch (const std::exception& e) {
    LogError("the preferences were not saved: {}", e.what());
  }
}
