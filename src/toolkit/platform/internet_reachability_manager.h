#pragma once
#include "core/platform/network_reachability_handler.h"
#include "core/singletons/singleton_component.h"

// Watches the way out to the internet for those who want to hear of a change; the first news is how it is.
class KxInternetReachabilityManager : public SingletonComponent<KxInternetReachabilityManager> {
 public:
  static inline Event<NetworkReachability> OnInternetReachabilityChanged;
  float secondsForCheckReachability = 3;
  REFLECT(KxInternetReachabilityManager, secondsForCheckReachability)

 protected:
  void RegisterInstance() override;

 private:
  Task<> Watch();
};
