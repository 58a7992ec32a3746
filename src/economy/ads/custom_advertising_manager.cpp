#include "economy/ads/custom_advertising_manager.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_popup_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/record/statistics_manager.h"

namespace {
void TellReason(GUIPopupType popup) {
  GUIPopupManager::Instance()->ShowPopup(popup, "ads_show", {.isOverlayedPopup = true, .isDuplicationAllowed = true});
}
}  // namespace

void CustomAdvertisingManager::ShowVideo(const std::function<void(bool)>& callback, const std::string& placement) {
  const bool isOnline = NetworkReachabilityHandler::Instance().NetworkStatus() != NetworkReachability::NotReachable;
  if (isOnline && !isFullScreenAdShowing_) return Detach(PlayVideo(callback, placement));
  if (!isOnline) TellReason(GUIPopupType::NoInternet);
  if (callback) callback(false);
}

Task<> CustomAdvertisingManager::PlayVideo(std::function<void(bool)> callback, std::string placement) {
  isFullScreenAdShowing_ = true;
  AudioManager::Instance()->Block();
  auto result = AdActionResultType::Error;
  try {
    result = co_await service_.ShowRewardedVideo(placement);
  } catch (const std::exception& e) {
    LogWarning("the video for {} failed: {}", placement, e.what());
  }
  isFullScreenAdShowing_ = false;
  AudioManager::Instance()->Unblock();
  if (result == AdActionResultType::Success) {
    const auto record = StatisticsManager::Instance();
    record->LastMatchWithRewarded = record->MatchesCount();
    record->FullScreenAdsShownInSessionCount += 1;
  } else if (result != AdActionResultType::Skip) {
    TellReason(GUIPopupType::NoVideo);
  }
  if (callback) callback(result == AdActionResultType::Success);
}

// Nothing stands between two matches on a desktop.
void CustomAdvertisingManager::ShowInterstitial(const std::string&, const std::function<void()>& callback) {
  if (callback) callback();
}
