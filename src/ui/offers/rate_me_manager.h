#pragma once
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"

class CustomAdvertisingManager;
class RemoteConfigService;

// When players may be asked to rate the game: up to three times a version, once in a session.
class RateMeManager : public SingletonComponent<RateMeManager> {
 public:
  static constexpr int MinMatchesForShowingRateUsInSession = 5, RateUsShownCountMax = 3;
  REFLECT(RateMeManager, (RateUsPopupLevel, .remote = "RateUsPopupLevel"))

  bool IsRateMeAvailable() const;
  void RateAppAction();  // opens the store's page; who got there is not asked again
  Stored<DateTime> LastRateUsShowTime{"last_rate_us_show"};
  Stored<bool> IsRateUsShownInSession{"is_rate_us_shown_in_session"};

  void Construct(Services& services) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  int RateUsPopupLevel = 5;  // matches finished before the first time
  Stored<bool> isRateMeAvailable_{"is_rate_me_available", true};
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
  RemoteConfigService* remoteConfigService_ = nullptr;
};
