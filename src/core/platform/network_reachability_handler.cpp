#include "core/platform/network_reachability_handler.h"

#include "engine/time/waits.h"

NetworkReachabilityHandler& NetworkReachabilityHandler::Instance() {
  static NetworkReachabilityHandler handler;
  if (!std::exchange(handler.isKnown_, true)) {
    handler.NetworkStatus();
    Detach(handler.KeepChecking());
  }
  return handler;
}

NetworkReachability NetworkReachabilityHandler::NetworkStatus() {
  SetNetworkStatus(isReachable() ? NetworkReachability::ReachableViaLocalAreaNetwork
                                 : NetworkReachability::NotReachable);
  return status_;
}
void NetworkReachabilityHandler::SetNetworkStatus(NetworkReachability status) {
  if (std::exchange(status_, status) != status) NetworkReachabilityStatusChanged.Raise(status);
}
Task<> NetworkReachabilityHandler::KeepChecking() {
  while (isChecking_) {
    co_await Delay(NetworkReachabilityCheckFrequency);
    if (isChecking_) NetworkStatus();
  }
}
