/*
 * Polls the network status and raises an event when it differs from the last one seen.
 * Registration starts the endless Watch task, which reports the current status before its first
 * wait. A change that reverts between two looks goes unnoticed.
 */
#include "toolkit/platform/internet_reachability_manager.h"

#include "engine/time/waits.h"

template struct Registered<KxInternetReachabilityManager>;

void KxInternetReachabilityManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  Start(Watch());
}
Task<> KxInternetReachabilityManager::Watch() {
  auto known = NetworkReachabilityHandler::Instance().NetworkStatus();
  OnInternetReachabilityChanged.Raise(known);
  while (true) {
    co_await UnscaledDelay(secondsForCheckReachability);
    const auto status = NetworkReachabilityHandler::Instance().NetworkStatus();
    if (status != std::exchange(known, status)) OnInternetReachabilityChanged.Raise(status);
  }
}
