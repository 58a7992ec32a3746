/*
 * Runs the game's ads on top of the base manager and keeps sound, statistics and banner in step
 * with them. A request for a full-screen ad blocks the audio, and its finish callback lifts the
 * block before it answers the caller. Apart from that, the event before the show mutes the sounds
 * and the hiding of the ad brings them back. The banner depends on a lock and on a rule that wants
 * the player in flight.
 */
#include "economy/ads/custom_advertising_manager.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "debug/cheat_controller.h"
#include "economy/record/statistics_manager.h"

namespace {
constexpr auto kLockReason = "CustomAdvertisingManager";

void TellReason(GUIPopupType popup) {
  GUIPopupManager::Instance()->ShowPopup(popup, "ads_show", {.isOverlayedPopup = true, .isDuplicationAllowed = true});
}
// Other modules, such as the banner, leave the sounds and the statistics of full-screen ads alone.
bool IsFullScreen(AdModule module) { return module == AdModule::RewardedVideo || module == AdModule::Interstitial; }
}  // namespace

CustomAdvertisingManager::CustomAdvertisingManager(const AdvertisingManagerSettings& settings)
    : AdvertisingManager(settings) {
  beforeShow_ = OnAdBeforeShow.Subscribe([this](AdModule module) {
    if (!IsFullScreen(module)) return;
    AudioManager::Instance()->MuteSounds();
    wasOnAdBeforeShowEventProcessed_ = true;
  });
}

// ---- full-screen ads ----
void CustomAdvertisingManager::ShowVideo(const std::function<void(bool)>& callback, const std::string& placement) {
  const auto finish = [this, callback](AdActionResultType result) {
    EndSilence();
    // Only these two results are explained with a popup; other failures just reach the callback as
    // false.
    if (result == AdActionResultType::NotAvailable) TellReason(GUIPopupType::NoVideo);
    if (result == AdActionResultType::NoInternet) TellReason(GUIPopupType::NoInternet);
    if (callback) callback(result == AdActionResultType::Success);
  };
  // Blocked before the check for disabled ads, because finish ends the silence on that path too.
  AudioManager::Instance()->Block();
  // With ads switched off by the cheat the reward is still granted, since Success reaches the
  // callback as true.
  if (AreAdsDisabled()) return finish(AdActionResultType::Success);
  TryShowAdByModule(AdModule::RewardedVideo, placement, finish);
}
void CustomAdvertisingManager::ShowInterstitial(const std::string& placement, const std::function<void()>& callback) {
  // The result is ignored: the caller goes on in the same way whether the ad was shown, refused or
  // disabled.
  const auto finish = [this, callback](AdActionResultType) {
    EndSilence();
    if (callback) callback();
  };
  AudioManager::Instance()->Block();
  if (AreAdsDisabled()) return finish(AdActionResultType::Success);
  TryShowAdByModule(AdModule::Interstitial, placement, finish);
}
// An ad that is refused because another runs must not give that one the game's sound.
void CustomAdvertisingManager::EndSilence() const {
  if (!IsFullScreenAdShowing()) AudioManager::Instance()->Unblock();
}
bool CustomAdvertisingManager::AreAdsDisabled() {
  // Without a current cheat controller ads count as enabled.
  const auto cheats = CheatController::Current();
  return cheats && cheats->DisableADS();
}

void CustomAdvertisingManager::Controller_OnAdShow(AdModule module, const AdReport& report) {
  AdvertisingManager::Controller_OnAdShow(module, report);
  const bool isShown = report.result == AdActionResultType::Success;
  // A failed show doesn't clear the flag, as an earlier banner may still be up; only hiding clears
  // it.
  if (module == AdModule::Banner) isBannerShowing_ = isBannerShowing_ || isShown;
  if (!IsFullScreen(module)) return;
  if (!isShown) {
    if (wasOnAdBeforeShowEventProcessed_) AudioManager::Instance()->UnMuteSounds();
    return;
  }
  // Keeps the match count at the time of the ad. IsInterstitialDue later subtracts it from the
  // current count to see how many matches have passed.
  const auto record = StatisticsManager::Instance();
  (module == AdModule::RewardedVideo ? record->LastMatchWithRewarded : record->LastMatchWithInterstitial) =
      record->MatchesCount();
  record->FullScreenAdsShownInSessionCount += 1;
}
void CustomAdvertisingManager::Controller_OnAdHide(AdModule module, const AdReport& report) {
  AdvertisingManager::Controller_OnAdHide(module, report);
  if (IsFullScreen(module)) AudioManager::Instance()->UnMuteSounds();
  if (module == AdModule::Banner) isBannerShowing_ = false;
  wasOnAdBeforeShowEventProcessed_ = false;
}

// ---- the banner ----
void CustomAdvertisingManager::FillPreDefinedAvailabilityParameters() {
  AdvertisingManager::FillPreDefinedAvailabilityParameters();
  // The rule reads isFlying_ when it is evaluated, not when it is added here.
  AddRule(
      AdModule::Banner, "Default", [this](const auto&) { return isFlying_ && IsBannerAvailable(); }, kLast);
}
void CustomAdvertisingManager::ShowBanner() {
  if (!AreAdsDisabled()) UnlockAd(AdModule::Banner, kLockReason);
  isBannerLocked_ = false;
}
void CustomAdvertisingManager::HideBanner() {
  // Only the first of several hides in a row takes the lock; the next ones do nothing until
  // ShowBanner clears the flag.
  if (std::exchange(isBannerLocked_, true)) return;
  LockAd(AdModule::Banner, kLockReason);
}
