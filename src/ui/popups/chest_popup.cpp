/*
 * Leads from a chest to the roulette, directly or after a video. A click on the watch button goes
 * to the subclass, which calls WatchVideo or OpenRoulette; WatchVideo goes on to OpenRoulette only
 * if the video was watched. GameChestPopup decides at each Show whether its chest is free, and
 * brings in its close button late.
 */
#include "ui/popups/chest_popup.h"

#include "core/gui/gui_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/scheduling/scheduler.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/ads/in_game_ab_test_data.h"
#include "economy/record/statistics_manager.h"
#include "economy/roulette/roulette_manager.h"
#include "engine/scene/services.h"

template struct Registered<GameChestPopup>;
template struct Registered<SecondChestPopup>;

void ChestPopup::Construct(Services& services) {
  customAdvertisingManager_ = &services.Get<CustomAdvertisingManager>();
  inGameAbTestData_ = &services.Get<InGameAbTestData>();
}
void ChestPopup::OnEnable() {
  GUIPopup::OnEnable();
  Listen(watchButton->clicked, [this] { OnWatchButtonClicked(); });
}
void ChestPopup::Show(const ShowRequest& request) {
  GUIPopup::Show(request);
  shineEffect_.Play(IdleEffect(), *effectParentTransform);
}
void ChestPopup::Hide(const HideRequest& request) {
  shineEffect_.Stop();
  GUIPopup::Hide(request);
}

// Input is off from the click until the ad service answers, through both the delay and the video.
// It comes back on even if the video was not watched, so the player can try again or close the
// popup.
void ChestPopup::WatchVideo(const std::string& placement, const std::string& rouletteReason) {
  constexpr float kDelay = 0.5f;
  GUIManager::InputDisable(this);
  Scheduler::Instance().CallMethodWithDelay(
      this,
      [this, placement, rouletteReason] {
        customAdvertisingManager_->ShowVideo(
            [self = Ref<ChestPopup>(this), rouletteReason](bool isWatched) {
              // The popup may be gone when the video ends, hence the Ref in the capture and this
              // check before anything else is touched.
              if (!self) return;
              GUIManager::InputEnable(self.Get());
              if (isWatched) self->OpenRoulette(rouletteReason);
            },
            placement);
      },
      kDelay);
}
void ChestPopup::OpenRoulette(const std::string& reason) {
  ResultPopUp = "get";
  RouletteManager::Instance()->KeepLeastPrize();
  // The roulette is shown only when the hiding has finished. The reason is captured by value,
  // since the caller's string need not live that long.
  Hide({.onFinished = [reason](GUIControl*) {
    GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Roulette, reason, {}, {.isNeedSwitchPlane = true});
  }});
}

void GameChestPopup::Show(const ShowRequest& request) {
  ChestPopup::Show(request);
  // With minLevelForVideoShowing at 3, a count of 0 to 2 matches makes the chest free, and a count
  // of 3 asks for the video.
  isFreeChest_ = StatisticsManager::Instance()->MatchesCount() < inGameAbTestData_->minLevelForVideoShowing;
  videoGlyph->SetActive(!isFreeChest_);
  // Hidden after the base Show and brought back by the scheduler, so the chest cannot be dismissed
  // at once.
  _closeButton->GetNode().SetActive(false);
  Scheduler::Instance().CallMethodWithDelay(
      this, [this] { _closeButton->GetNode().SetActive(true); }, closeButtonAppearDelay);
}
void GameChestPopup::OnWatchButtonClicked() {
  constexpr auto kReason = "chest_roulette";
  isFreeChest_ ? OpenRoulette(kReason) : WatchVideo("FreeChestResult", kReason);
}
void GameChestPopup::CloseButton_OnClick() {
  // Closing gives up the chest, and the current screen is left together with the popup.
  StatisticsManager::Instance()->IsGameChestGot = false;
  GUIScreenManager::Instance()->HideCurrentScreen({}, {.isNeedSwitchPlane = true});
  GUIPopup::CloseButton_OnClick();
}
