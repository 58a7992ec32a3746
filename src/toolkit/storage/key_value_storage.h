/*
 * Defines a store of texts by key, with one implementation over the preferences and one over a
 * map. Find returns an empty optional for a missing key, which keeps it apart from an entry whose
 * text is empty. Callers that need a change to last call Save after Set.
 */
#pragma once
#include <map>
#include <optional>
#include <string>

class IKeyValueStorage {
 public:
  virtual ~IKeyValueStorage() = default;
  virtual std::optional<std::string> Find(const std::string& key) const = 0;
  virtual void Set(const std::string& key, const std::string& value) = 0;
  virtual bool Remove(const std::string& key) = 0;  // whether it was there
  virtual void Save() {}                            // to the disk, where it has one
};

// Among the player's preferences.
class PrefsStorage : public IKeyValueStorage {
 public:
  std::optional<std::string> Find(const std::string& key) const override;
  void Set(const std::string& key, const std::string& value) override;
  bool Remove(const std::string& key) override;
  void Save() override;
};

// The entries end with the object, so the inherited Save has nothing to do.
class InMemoryKeyValueStorage : public IKeyValueStorage {
 public:
  std::optional<std::string> Find(const std::string& key) const override {
    const auto found = values_.find(key);
    return found == values_.end() ? std::nullopt : std::optional(found->second);
  }
  void Set(const std::string& key, const std::string& value) override { values_[key] = value; }
  bool Remove(const std::string& key) override { return values_.erase(key) > 0; }

 private:
  std::map<std::string, std::string> values_;
};
