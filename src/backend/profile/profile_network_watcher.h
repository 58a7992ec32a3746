/*
 * Reads the platform's reachability once when constructed and, if there was no network then,
 * starts a loop that reads it again after each second of game time and raises an event when the
 * answer has changed.
 */
#pragma once
#include "core/platform/network_reachability_handler.h"
#include "engine/scene/event.h"
#include "engine/time/waits.h"

// Tells when the network comes back to a game that started without one.
class ProfileNetworkWatcher {
 public:
  ProfileNetworkWatcher() : networkStatus_(NetworkReachabilityHandler::Instance().NetworkStatus()) {
    if (networkStatus_ == NetworkReachability::NotReachable) loop_.emplace(Poll());
  }
  ProfileNetworkWatcher(const ProfileNetworkWatcher&) = delete;
  ProfileNetworkWatcher& operator=(const ProfileNetworkWatcher&) = delete;

  NetworkReachability NetworkStatus() const { return networkStatus_; }
  void SetNetworkStatus(NetworkReachability status) {
    // The new status is stored before the event goes out, so a listener that asks NetworkStatus()
    // gets the same one. An unchanged status raises nothing.
    if (status != std::exchange(networkStatus_, status)) NetworkReachabilityStatusChanged.Raise(status);
  }
  Event<NetworkReachability> NetworkReachabilityStatusChanged;

 private:
  Task<> Poll() {
    constexpr double NetworkReachabilityCheckFrequency = 1;  // seconds of the game
    while (true) {
      co_await Delay(NetworkReachabilityCheckFrequency);
      SetNetworkStatus(NetworkReachabilityHandler::Instance().NetworkStatus());
    }
  }
  NetworkReachability networkStatus_;
  std::optional<Task<>> loop_;
};
