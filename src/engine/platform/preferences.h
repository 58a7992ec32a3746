#pragma once
#include <map>
#include <string>
#include <variant>

// The player's records on this computer: integers, floats and texts under text keys, in one file of the
// data folder. Changes stay in memory until Flush, which leaves the old file or the new one, whole,
// whatever happens meanwhile. A single damaged value counts as missing; a file that makes no sense is set
// aside, never overwritten. Main thread only; Application keeps a second running game away.
class Preferences {
 public:
  static Preferences& Main();              // read on first use
  explicit Preferences(std::string file);  // throws when the file is there but can't be read

  // A record of another kind reads as the default; a whole number is a float too.
  int GetInt(const std::string& key, int otherwise = 0) const { return Get(key, otherwise); }
  float GetFloat(const std::string& key, float otherwise = 0) const { return Get(key, otherwise); }
  std::string GetString(const std::string& key, const std::string& otherwise = "") const { return Get(key, otherwise); }
  void SetInt(const std::string& key, int value) { Set(key, value); }
  void SetFloat(const std::string& key, float value) { Set(key, value); }
  void SetString(const std::string& key, std::string value) { Set(key, std::move(value)); }

  bool Has(const std::string& key) const { return records_.contains(key); }
  void Delete(const std::string& key);
  void Clear();
  void Flush();  // does nothing when nothing has changed; the first failure is logged, and the next flush tries again

 private:
  using Record = std::variant<int, float, std::string>;
  template <class T>
  T Get(const std::string& key, const T& otherwise) const {
    const auto found = records_.find(key);
    if (found == records_.end()) return otherwise;
    if (const T* value = std::get_if<T>(&found->second)) return *value;
    if constexpr (std::is_same_v<T, float>)
      if (const int* whole = std::get_if<int>(&found->second)) return static_cast<float>(*whole);
    return otherwise;
  }
  void Set(const std::string& key, Record value);
  void Parse(const std::string& text);

  std::string file_;
  std::map<std::string, Record> records_;
  bool isChanged_ = false, hasFailed_ = false;
};
