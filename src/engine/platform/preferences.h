#pragma once
#include <map>
#include <string>
#include <variant>

// The player's records on this computer: integers, floats and texts under text keys, in one file of the
// data folder. Changes stay in memory until Flush, which leaves the old file or the new one, whole,
// whatever happens meanwhile. A damaged file is set aside, never overwritten. Main thread only;
// Application keeps a second running game away.
class Preferences {
 public:
  static Preferences& Main();  // read on first use
  explicit Preferences(std::string file);

  // A record of another kind reads as the default.
  int GetInt(const std::string& key, int otherwise = 0) const { return Get(key, otherwise); }
  float GetFloat(const std::string& key, float otherwise = 0) const { return Get(key, otherwise); }
  std::string GetString(const std::string& key, const std::string& otherwise = "") const { return Get(key, otherwise); }
  void SetInt(const std::string& key, int value) { Set(key, value); }
  void SetFloat(const std::string& key, float value) { Set(key, value); }
  void SetString(const std::string& key, std::string value) { Set(key, std::move(value)); }

  bool Has(const std::string& key) const { return records_.contains(key); }
  void Delete(const std::string& key);
  void Clear();
  void Flush();  // does nothing when nothing has changed; a failure is logged, and the next one tries again

 private:
  using Record = std::variant<int, float, std::string>;
  template <class T>
  T Get(const std::string& key, const T& otherwise) const {
    const auto found = records_.find(key);
    const T* value = found == records_.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
  }
  void Set(const std::string& key, Record value);
  void Read();

  std::string file_;
  std::map<std::string, Record> records_;
  bool isChanged_ = false;
};
