#pragma once
#include <functional>

#include "engine/platform/network.h"
#include "engine/reflect/enum.h"

ENUM(NetworkReachability, NotReachable = 0, ReachableViaCarrierDataNetwork = 1, ReachableViaLocalAreaNetwork = 2)

// Whether there is a way out to the internet.
class NetworkReachabilityHandler {
 public:
  static NetworkReachabilityHandler& Instance() {
    static NetworkReachabilityHandler handler;
    return handler;
  }
  NetworkReachability NetworkStatus() const {
    return isReachable() ? NetworkReachability::ReachableViaLocalAreaNetwork : NetworkReachability::NotReachable;
  }
  std::function<bool()> isReachable = Network::IsReachable;  // tests have their own
};
