/*
 * Registers named conditions for banners, rewarded videos and interstitials, then describes
 * placements as lists of those names. Placements refer to conditions by plain strings, so renaming
 * a rule means changing the lists that name it too. The conditions capture the manager and read
 * its timers, locks and game data when they are tested, not when they are registered. The helpers
 * at the end answer the questions that several conditions share.
 */
#include "core/platform/network_reachability_handler.h"
#include "core/prefs/custom_prefs.h"
#include "engine/time/clock.h"
#include "services/ads/advertising_manager.h"
#include "services/analytics/common_events.h"

// When an ad may come: the conditions, and the placements made of them.

using enum AdModule;

namespace {
// The bound is inclusive: with since = 100 and a cooldown of 30 it is false at 129.9 and true at
// 130.
bool IsOver(double since, float cooldown) { return Clock::Main().RealNow() - since >= cooldown; }
}  // namespace

void AdvertisingManager::FillPreDefinedAvailabilityParameters() {
  AddRule(
      Banner, "Default", [this](const auto&) { return IsBannerAvailable(); }, kLast);
  AddRule(
      RewardedVideo, "Default",
      [this](const auto&) { return IsFree(RewardedVideo) && videos_.IsRewardedVideoAvailable(); }, kLast);
  // Rules are registered under a module, so one shared by three kinds of ad has to be added three
  // times. "Default" likewise names a different condition under each module.
  for (const auto module : {RewardedVideo, Banner, Interstitial})
    AddRule(module, "PersonalDataNotDeleted", [this](const auto&) { return !Info().IsPersonalDataDeleted(); });
  AddRule(Banner, "MinLevelForBannerShowing",
          [this](const auto&) { return Info().CurrentPlayerLevel() >= InGameData().minLevelForBannerShowing; });
  AddRule(Banner, "IsBannerEnabled", [this](const auto&) { return InGameData().IsBannerEnabled > 0; });
  FillInterstitialRules();
}

// The local add() serves conditions that don't care which placement asks, and drops that argument.
// "Default" bypasses it because IsInterstitialAvailable reports the placement's name to analytics.
void AdvertisingManager::FillInterstitialRules() {
  constexpr int kFirst = std::numeric_limits<int>::min();
  const auto add = [this](const char* name, std::function<bool()> isAvailable, int priority = 0) {
    AddRule(
        Interstitial, name, [isAvailable = std::move(isAvailable)](const auto&) { return isAvailable(); }, priority);
  };
  AddRule(
      Interstitial, "Default", [this](const auto& placement) { return IsInterstitialAvailable(placement); }, kLast);
  // Two waits must both be over: the one since lastAfterResult_ and the one that
  // IsRewardedCooldownOver checks. The restart rule below does the same with its own timestamp, so
  // the two kinds of interstitial don't share a cooldown.
  add("AfterResultInterstitialCooldown", [this] {
    return IsOver(lastAfterResult_, InGameData().AfterResultInterstitialCooldown()) && IsRewardedCooldownOver();
  });
  add("InGameRestartInterstitialCooldown", [this] {
    return IsOver(lastInGameRestart_, InGameData().InGameRestartInterstitialCooldown()) && IsRewardedCooldownOver();
  });
  add("BeforeResultInterstitialAvailable", [this] { return InGameData().isNeedShowInterstitialBeforeResult; });
  add("AfterResultInterstitialAvailable", [this] { return InGameData().isNeedShowInterstitialAfterResult(); });
  add("InGameRestartInterstitialAvailable", [this] { return InGameData().isNeedShowInGameRestartInterstitial(); });
  add("InterstitialBetweenLevelSegmentsAvailable", [this] { return InGameData().isNeedShowInterstitialAfterSegment; });

  // The comma operator runs the update and then yields true, so this rule refuses nothing and
  // exists for its effect. Its lowest priority sets it ahead of the daily limit, which reads the
  // counter, and the null test comes next, ahead of the rules that read CrossPromoData().
  add(
      "UpdateCrossPromoDailyData", [this] { return crossPromo_.UpdateInterstitialDailyData(), true; }, kFirst);
  add(
      "CrossPromoAbTestDataExist", [this] { return crossPromoData_ != nullptr; }, kFirst + 1);
  add("CrossPromoPresentationOffset", [this] { return IsCrossPromoTurn(); });
  add("CrossPromoDailyLimit",
      [this] { return crossPromo_.CountInterstitialShownPerDay() < CrossPromoData().xPromoInterstitialMaxPerDay; });
  add(
      "DefaultCrossPromoAvailability", [this] { return IsFree(Interstitial) && crossPromo_.IsInterstitialAvailable(); },
      kLast);
}

// The third field names another placement: AfterResult refers to DefaultPlacement, which refers to
// DefaultPlacementWithoutTimeAndMinLevelLimit. In this list a placement stands before those that
// refer to it; keep that order when adding one.
void AdvertisingManager::FillPreDefinedPlacements() {
  using Place = AdPlacementType;
  constexpr auto kAlways = "PersonalDataNotDeleted";
  const std::vector<AdPlacementModel> placements{
      {Banner, Place::DefaultPlacement, "", {kAlways, "MinLevelForBannerShowing", "IsBannerEnabled", "Default"}},
      {RewardedVideo, Place::DefaultPlacement, "", {kAlways, "Default"}},
      {Interstitial,
       Place::DefaultCrossPromoPlacement,
       "",
       {"UpdateCrossPromoDailyData", "CrossPromoAbTestDataExist", "CrossPromoPresentationOffset",
        "CrossPromoDailyLimit", "DefaultCrossPromoAvailability"}},
      {Interstitial,
       Place::DefaultPlacementWithoutTimeAndMinLevelLimit,
       "",
       {kAlways},
       [this](const auto& placement) { return IsInterstitialAvailable(placement); }},
      {Interstitial, Place::DefaultPlacement, Place::DefaultPlacementWithoutTimeAndMinLevelLimit},
      {Interstitial,
       Place::InGameRestart,
       Place::DefaultPlacement,
       {"InGameRestartInterstitialCooldown", "InGameRestartInterstitialAvailable"}},
      {Interstitial, Place::BeforeResult, Place::DefaultPlacement, {"BeforeResultInterstitialAvailable"}},
      {Interstitial,
       Place::AfterResult,
       Place::DefaultPlacement,
       {"AfterResultInterstitialCooldown", "AfterResultInterstitialAvailable"}}};
  for (const auto& placement : placements) placements_.AddPlacement(placement, rules_);
}

// A module is free when no full-screen ad is up and nobody holds a lock on it. The lock set is
// looked up with at(), so lockReasons_ must already have an entry for the module.
bool AdvertisingManager::IsFree(AdModule module) const {
  return !IsFullScreenAdShowing() && lockReasons_.at(module).empty();
}
bool AdvertisingManager::IsBannerAvailable() const { return IsFree(Banner) && banners_.IsBannerAvailable(); }
// Though const, this raises an analytics event whenever the module is free, whether or not an ad
// is ready. A locked module returns before that, so it isn't reported as lacking an ad.
bool AdvertisingManager::IsInterstitialAvailable(const std::string& placement) const {
  if (!IsFree(Interstitial)) return false;
  const bool isReady = interstitials_.IsInterstitialAvailable();
  const bool isOnline = NetworkReachabilityHandler::IsOnline();
  using Result = ADSAnalyticsInfo::VideoAdsAvailableResult;
  CommonEvents::SendVideoAdsAvailable.Raise("Interstitial", placement, isReady ? Result::Success : Result::NotAvailable,
                                            isOnline);
  return isReady;
}

// Counts the coming interstitial, hence the + 1. With a first show number of 3 and an offset of 2,
// the turn comes when 2, 4 or 6 have been shown. Before the first turn count is negative and the
// answer is false; an offset of 0 allows the first turn only, and testing it avoids a modulo by
// zero.
bool AdvertisingManager::IsCrossPromoTurn() const {
  const int count = interstitialTimesShown_ + 1 - CrossPromoData().xPromoFirstInterstitialShowNumber;
  const int offset = CrossPromoData().xPromoIntersititalPresentationOffset;
  return count == 0 || (count > 0 && offset != 0 && count % offset == 0);
}
// Besides the wait after a rewarded video this holds back the very first interstitial: until the
// stored flag says one was shown, Now() must have reached FirstInterstitialDelay. With a delay of
// 60 and no flag, it is false at 59 whatever the video cooldown says.
bool AdvertisingManager::IsRewardedCooldownOver() const {
  return IsOver(lastVideo_, InGameData().AfterRewardedVideoInterstitialCooldown()) &&
         (CustomPrefs::GetBool(InterstitialController::IsFirstInterstitialShownKey) ||
          Clock::Main().Now() >= InGameData().FirstInterstitialDelay);
}
