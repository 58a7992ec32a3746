#pragma once
#include <map>
#include <stdexcept>
#include <vector>

#include "engine/reflect/type.h"

// A table in authored data whose keys needn't be texts: a list of keys and a list of their values. The game reads and
// changes the dictionary; the lists stay as they were authored, and reading them again starts anew.
template <class TKey, class TValue>
class SerializableDictionary {
 public:
  std::vector<TKey> keysList;
  std::vector<TValue> valuesList;
  REFLECT(SerializableDictionary, keysList, valuesList)

  void AfterRead() {  // of a key that comes twice the last value holds
    dictionary_.clear();
    for (std::size_t i = 0; i < std::min(keysList.size(), valuesList.size()); ++i)
      dictionary_.insert_or_assign(keysList[i], valuesList[i]);
  }

  auto Keys() const { return std::views::keys(dictionary_); }
  auto Values() const { return std::views::values(dictionary_); }
  auto begin() const { return dictionary_.begin(); }
  auto end() const { return dictionary_.end(); }
  std::size_t Count() const { return dictionary_.size(); }

  const TValue& At(const TKey& key) const { return dictionary_.at(key); }  // throws when there is none
  TValue At(const TKey& key, TValue defaultValue) const { return TryGetValue(key).value_or(std::move(defaultValue)); }
  std::optional<TValue> TryGetValue(const TKey& key) const {
    const auto found = dictionary_.find(key);
    return found == dictionary_.end() ? std::nullopt : std::optional(found->second);
  }
  bool ContainsKey(const TKey& key) const { return dictionary_.contains(key); }
  bool ContainsValue(const TValue& value) const {
    return std::ranges::any_of(dictionary_, [&](const auto& entry) { return entry.second == value; });
  }

  void Set(const TKey& key, TValue value) { dictionary_.insert_or_assign(key, std::move(value)); }
  void Add(const TKey& key, TValue value) {  // throws when there is one already
    if (!dictionary_.emplace(key, std::move(value)).second) throw std::invalid_argument("the key is there already");
  }
  bool Remove(const TKey& key) { return dictionary_.erase(key) > 0; }  // whether there was one
  void Clear() { dictionary_.clear(); }

 private:
  std::map<TKey, TValue> dictionary_;
};
