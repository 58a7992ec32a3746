#pragma once
#include "engine/reflect/enum.h"

ENUM(NetworkReachability, NotReachable = 0, ReachableViaCarrierDataNetwork = 1, ReachableViaLocalAreaNetwork = 2)

// Whether there is a way out to the internet.
class NetworkReachabilityHandler {
 public:
  static NetworkReachabilityHandler& Instance() {
    static NetworkReachabilityHandler handler;
    return handler;
  }
  NetworkReachability NetworkStatus() const { return networkStatus_; }
  void SetNetworkStatus(NetworkReachability status) { networkStatus_ = status; }

 private:
  NetworkReachability networkStatus_ = NetworkReachability::ReachableViaLocalAreaNetwork;
};
