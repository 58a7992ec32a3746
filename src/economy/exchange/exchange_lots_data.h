#pragma once
#include "core/prefs/stored.h"

// What the trade of coins for gems remembers.
class ExchangeLotsData {
 public:
  void Init() {}
  bool ExchangeSystemAvailable() const { return false; }
  Stored<bool> IsExchangeScreenVisited{"FirstLaunchExchangeScreen"},
      IsExchangeNotificationActive{"IsExchangeNotificationActive"};
};
