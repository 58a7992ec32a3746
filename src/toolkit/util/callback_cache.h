#pragma once
#include <map>

#include "core/util/collections.h"
#include "core/util/method.h"

// Callbacks under keys, each called once: a call empties its key.
template <class T>
class CallbackCache {
 public:
  void AddCallback(const std::string& key, const Method<T>& callback) {  // the same one only once
    AddExclusive(callbacks_[key], callback);
  }
  bool Call(const std::string& key, const T& arg) {  // whether there was such a key
    const auto found = callbacks_.find(key);
    if (found == callbacks_.end()) return false;
    const auto callbacks = found->second;  // one of them may add another
    for (const auto& callback : callbacks) callback(arg);
    callbacks_.erase(key);
    return true;
  }
  bool DoesCallersExist(const std::string& key) const { return callbacks_.contains(key); }
  void RemoveAll(const std::string& key) { callbacks_.erase(key); }

 private:
  std::map<std::string, std::vector<Method<T>>> callbacks_;
};
