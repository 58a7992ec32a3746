#pragma once
#include <functional>

#include "engine/platform/network.h"
#include "engine/reflect/enum.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

ENUM(NetworkReachability, NotReachable = 0, ReachableViaCarrierDataNetwork = 1, ReachableViaLocalAreaNetwork = 2)

// Whether there is a way out to the internet. Looks again every second of the game, and whenever it is asked.
class NetworkReachabilityHandler {
 public:
  static constexpr float NetworkReachabilityCheckFrequency = 1;  // seconds
  static NetworkReachabilityHandler& Instance();

  NetworkReachability NetworkStatus();  // a change is told before this returns
  static bool IsOnline() { return Instance().NetworkStatus() != NetworkReachability::NotReachable; }
  void SetNetworkStatus(NetworkReachability status);
  void StopChecking() { isChecking_ = false; }

  Event<NetworkReachability> NetworkReachabilityStatusChanged;
  std::function<bool()> isReachable = Network::IsReachable;  // tests have their own

 private:
  Task<> KeepChecking();
  NetworkReachability status_ = NetworkReachability::NotReachable;
  bool isKnown_ = false, isChecking_ = true;
};
