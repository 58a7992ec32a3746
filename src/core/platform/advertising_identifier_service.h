#pragma once
#include <functional>
#include <string>

#include "engine/time/task.h"

// The id by which advertisers know the device. A desktop has none.
class AdvertisingIdentifierService {
 public:
  static constexpr auto DefaultAdvertisingId = "00000000-0000-0000-0000-000000000000";
  void InitializeService() { GetAdvertisingIdentifier({}, false); }
  void GetAdvertisingIdentifier(const std::function<void(const std::string&)>& callback, bool /*shouldResetCachedId*/) {
    if (callback) callback(DefaultAdvertisingId);
  }
  Task<std::string> GetAdvertisingIdentifierAsync(bool /*shouldResetCachedId*/) { co_return DefaultAdvertisingId; }
};
