#pragma once
#include "core/platform/network_reachability_handler.h"

ENUM(NetworkStatus, NotReachable = 0, ReachableViaWwan = 1, ReachableViaWiFi = 2)

// Hands every change of the way out to the internet to a callback, in words of its own. With another
// NetworkReachabilityHandler::isReachable the network is simulated.
class Reachability {
 public:
  explicit Reachability(std::function<void(NetworkStatus)> networkStatusSetter)
      : changed_(NetworkReachabilityHandler::Instance().NetworkReachabilityStatusChanged.Subscribe(
            [set = std::move(networkStatusSetter)](NetworkReachability status) { set(StatusOf(status)); })) {}
  static NetworkStatus GetNetworkStatus() { return StatusOf(NetworkReachabilityHandler::Instance().NetworkStatus()); }

 private:
  static NetworkStatus StatusOf(NetworkReachability status) { return static_cast<NetworkStatus>(status); }
  Subscription changed_;
};
