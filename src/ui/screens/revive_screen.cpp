/*
 * Offers a revive for a video or for gems, or a way to decline. Accepting either path closes the
 * choice before anything is paid, so a second tap cannot pay or revive again. Both paths end in
 * the revive service and then the Game screen, while a refusal just tells the service.
 */
#include "ui/screens/revive_screen.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/audio_keys.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "gameplay/level/revive_service.h"

template struct Registered<ReviveScreen>;

void ReviveScreen::Construct(Services& services) {
  advertisingManager_ = &services.Get<CustomAdvertisingManager>();
  reviveService_ = &services.Get<IReviveService>();
}
void ReviveScreen::OnEnable() {
  Listen(_rewardReviveButton->clicked, &ReviveScreen::RewardReviveClicked);
  Listen(_reviveButton->clicked, &ReviveScreen::ReviveClicked);
  Listen(_noThanksButton->clicked, &ReviveScreen::NoThanksClicked);
}

void ReviveScreen::Show(const ShowRequest& request) {
  GUIScreen::Show(request);
  _priceText->SetText(std::to_string(reviveService_->GetPrice()));
  SetChoiceOpen(true);
}

void ReviveScreen::SetChoiceOpen(bool isOpen) {
  for (const auto& button : {_rewardReviveButton, _reviveButton, _noThanksButton}) button->SetInteractable(isOpen);
}
void ReviveScreen::ReturnToGame() { GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Game, ""); }

void ReviveScreen::RewardReviveClicked() {
  SetChoiceOpen(false);
  GUIManager::InputDisable(this);
  // The video can outlast this screen, so the callback keeps a Ref and tests it before it touches
  // a member. If the video was not watched, the choice opens again.
  advertisingManager_->ShowVideo(
      [self = Ref<ReviveScreen>(this)](bool isWatched) {
        if (!self) return;
        GUIManager::InputEnable(self.Get());
        if (!isWatched) return self->SetChoiceOpen(true);
        self->reviveService_->ReviveByAds();
        ReturnToGame();
      },
      "revive");
}

void ReviveScreen::ReviveClicked() {
  // The offer may have ended between the showing and the tap, and then no gems may be taken.
  if (!reviveService_->IsOfferPending()) return;
  const auto price = static_cast<float>(reviveService_->GetPrice());
  const auto statistics = StatisticsManager::Instance();
  // Tested before the choice closes: a player with 4 gems at a price of 5 gets a shake and can
  // still pick the video.
  if (statistics->Gems() < price) {
    _reviveButton->Shake();
    return AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::BUTTON_DISABLE_CLICK);
  }
  SetChoiceOpen(false);
  statistics->DecreaseGems(price, "Item_id", "revive");
  reviveService_->ReviveByCurrency();
  ReturnToGame();
}

void ReviveScreen::NoThanksClicked() {
  SetChoiceOpen(false);
  reviveService_->ReviveCancel();
}
