#include "services/ads/custom_advertising_manager.h"

#include "ui/popups/gui_popup_manager.h"

// Nobody serves ads yet: there is never a video, and nothing stands between two matches.
void CustomAdvertisingManager::ShowVideo(const std::function<void(bool)>& callback, const std::string&) {
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::NoVideo, "ads_show",
                                         {.isOverlayedPopup = true, .isDuplicationAllowed = true});
  if (callback) callback(false);
}
void CustomAdvertisingManager::ShowInterstitial(const std::string&, const std::function<void()>& callback) {
  if (callback) callback();
}
