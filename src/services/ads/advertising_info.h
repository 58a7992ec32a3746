/*
 * Sets out what the ads code needs from the game: the player's state and the tuned values. The
 * manager gets these objects as pointers in its settings and sorts the tuned ones by type with
 * dynamic_cast. The structs at the end carry the schedules of rewarded videos in, and the choice
 * for one placement out.
 */
#pragma once
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/reflect/reflect.h"
#include "engine/scene/event.h"
#include "services/ads/ad_types.h"

ENUM(RewardedVideoShowingAdsState, None = 0, Rewarded = 1, FreeReward = 2)

// What the advertising manager asks the game.
class IAdvertisingNecessaryInfo {
 public:
  // The manager keeps a plain pointer and reads it again on later calls, so the object has to live
  // as long as those calls can come.
  virtual ~IAdvertisingNecessaryInfo() = default;
  virtual bool IsPersonalDataDeleted() const = 0;
  virtual int CurrentPlayerLevel() const = 0;
  Event<> OnPersonalDataDeletingDetect;
  Event<int> OnPlayerLevelUpdate;
};

// Values tuned from outside, of several kinds.
class IAdvertisingAbTestData {
 public:
  // Gives the class a virtual function, without which the manager's dynamic_cast from this base
  // would not compile.
  virtual ~IAdvertisingAbTestData() = default;
};

struct IInGameAdvertisingAbTestData : IAdvertisingAbTestData {
  int minLevelForBannerShowing = 0;
  int IsBannerEnabled = 1;                                                           // above 0: on
  float afterResultInterstitialCooldown = 0, inGameRestartInterstitialCooldown = 0;  // seconds
  float afterRewardedVideoInterstitialCooldown = 0;
  std::optional<float> InterstitialsCooldownOverride;  // stands for all three
  float FirstInterstitialDelay = 0;                    // seconds since the start
  bool isNeedShowInterstitialBeforeResult = false, isNeedShowInterstitialAfterSegment = false;
  // The largest float is a wait that no idle time reaches in practice.
  float delayBetweenInactivityInterstitials = std::numeric_limits<float>::max();

  virtual bool isNeedShowInterstitialAfterResult() const = 0;
  virtual bool isNeedShowInGameRestartInterstitial() const = 0;
  // An override that is set wins even when it is 0. With afterResultInterstitialCooldown at 60, an
  // override of 30 gives 30, one of 0 gives 0, and none gives 60.
  float AfterResultInterstitialCooldown() const {
    return InterstitialsCooldownOverride.value_or(afterResultInterstitialCooldown);
  }
  float InGameRestartInterstitialCooldown() const {
    return InterstitialsCooldownOverride.value_or(inGameRestartInterstitialCooldown);
  }
  float AfterRewardedVideoInterstitialCooldown() const {
    return InterstitialsCooldownOverride.value_or(afterRewardedVideoInterstitialCooldown);
  }
  REFLECT(IInGameAdvertisingAbTestData, (afterResultInterstitialCooldown, .remote = "AfterResultInterstitialCooldown"),
          (inGameRestartInterstitialCooldown, .remote = "InGameRestartInterstitialCooldown"),
          (afterRewardedVideoInterstitialCooldown, .remote = "AfterRewardedVideoInterstitialCooldown"),
          (minLevelForBannerShowing, .remote = "BannerLevel"), (IsBannerEnabled, .remote = "BannerEnabled"))
};

// When an ad for another game takes the place of an interstitial.
struct ICrossPromoAdvertisingAbTestData : IAdvertisingAbTestData {
  int xPromoIntersititalPresentationOffset = 0, xPromoInterstitialMaxPerDay = 0, xPromoFirstInterstitialShowNumber = 0;
};

// What a placement of rewarded videos offers at each level: first by `RewardedMain`, then `RewardedLoop` over and over.
struct AbTestRvSettings {
  using State = RewardedVideoShowingAdsState;
  // Read in turn, the defaults give None, FreeReward, None, Rewarded, and then Rewarded, None,
  // Rewarded, None and so on.
  std::vector<State> RewardedMain{State::None, State::FreeReward, State::None, State::Rewarded};
  std::vector<State> RewardedLoop{State::Rewarded, State::None};
  float RewardValue = 50;
};
// The manager unpacks this by position into a name and a schedule, so a new or moved member breaks
// that loop. A name may come only once over all the sources, or ReadAbTestData throws.
struct RvPlacementAbTestData {
  std::string PlacementName;
  AbTestRvSettings RvSettings;
};
class IAbTestRewardSettingsData : public IAdvertisingAbTestData {
 public:
  virtual std::vector<RvPlacementAbTestData> GetRewardsSettings() const = 0;
};
struct RewardedVideoPlacementSettings {
  RewardedVideoShowingAdsState showAdsState = RewardedVideoShowingAdsState::Rewarded;
  float reward = 0;
};
