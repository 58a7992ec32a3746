#pragma once
#include <algorithm>
#include <vector>

#include "core/util/method.h"

// Whom to tell when the computer runs short of memory. The platform calls MemoryWarningCallback.
class KxMemoryWarningManager {
 public:
  static void RegisterMemoryWarning(const Method<>& callback) { callbacks_.push_back(callback); }
  static void UnregisterMemoryWarning(const Method<>& callback) {  // the last one that equals it
    const auto found = std::find(callbacks_.rbegin(), callbacks_.rend(), callback);
    if (found != callbacks_.rend()) callbacks_.erase(std::next(found).base());
  }
  static void MemoryWarningCallback() {
    for (const auto& callback : std::vector(callbacks_)) callback();  // one of them may leave
  }

 private:
  static inline std::vector<Method<>> callbacks_;
};
