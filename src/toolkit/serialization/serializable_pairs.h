#pragma once
#include <map>
#include <optional>
#include <ranges>
#include <vector>

#include "core/logging/custom_debug.h"
#include "engine/reflect/reflect.h"

template <class Key, class Value>
struct SerializablePair {
  Key pairKey{};
  Value pairValue{};
  REFLECT(SerializablePair, pairKey, pairValue)
};

// A table that data writes as a list of pairs: their order stays, and a key written twice is noticed.
template <class Key, class Value>
class SerializablePairs {
 public:
  std::vector<SerializablePair<Key, Value>> pairData;
  REFLECT(SerializablePairs, pairData)

  std::size_t Count() const { return pairData.size(); }
  auto Keys() const { return CachedDictionary() | std::views::keys; }
  const Value* TryGetValue(const Key& key) const {  // null when there is none
    const auto found = CachedDictionary().find(key);
    return found == CachedDictionary().end() ? nullptr : &found->second;
  }
  std::optional<std::size_t> TryGetIndexOfKey(const Key& key) const {  // of the last pair with it
    for (std::size_t i = Count(); i-- > 0;)
      if (pairData[i].pairKey == key) return i;
    return std::nullopt;
  }
  const std::map<Key, Value>& CachedDictionary() const {  // made at first use
    if (!cachedDictionary_) {
      cachedDictionary_.emplace();
      for (const auto& [key, value] : pairData)
        if (!cachedDictionary_->insert_or_assign(key, value).second)
          CustomDebug::LogError("Duplicate keys in serializable dicitonary");
    }
    return *cachedDictionary_;
  }

 private:
  mutable std::optional<std::map<Key, Value>> cachedDictionary_;
};
