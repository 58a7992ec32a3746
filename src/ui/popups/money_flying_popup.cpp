/*
 * Pays the coins of a flight through the flow of the offline popup, with its own amount, distance
 * label, ad placements and result events. The base Show asks CalculateCoins for the amount, and
 * both claim buttons end in the base's PayReward. The plain claim may pass through an interstitial
 * first; the multiplied one needs a video unless the popup is ad-free.
 */
#include "ui/popups/money_flying_popup.h"

#include "core/gui/gui_manager.h"
#include "core/keys/localization_keys.h"
#include "core/util/localization_manager.h"
#include "economy/ads/custom_advertising_manager.h"
#include "economy/bats/after_match_reward.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"

template struct Registered<MoneyFlyingPopup>;

namespace {
// Gives 0 when there is no current level, so the label still gets a number.
float FlownDistance() {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  return level ? level->Distance() : 0;
}
}  // namespace

void MoneyFlyingPopup::Show(const ShowRequest& request) {
  MoneyOfflinePopup::Show(request);
  distanceLabel->SetText(
      LocalizationManager::GetTextWithNumber(LocalizationKeys::POPUP_REWARD_DISTANCE, FlownDistance()));
}

int MoneyFlyingPopup::CalculateCoins() const { return ProposalManager::Instance()->FlyingCoins(); }
// PayReward calls this in place of the base version, so paying for a flight does not clear the
// stored offline reward.
void MoneyFlyingPopup::ForgetReward() const { ProposalManager::Instance()->ForgetFlyingCoins(); }

void MoneyFlyingPopup::ClaimButton_OnClick() {
  if (!IsInterstitialDue(*inGameAbTestData_)) return ClaimButtonAction();
  GUIManager::InputDisable(this);
  // The callback carries no result: once it comes, the coins are paid, as they are not a reward
  // for watching.
  customAdvertisingManager_->ShowInterstitial("AfterResult", [self = Ref<MoneyFlyingPopup>(this)] {
    if (!self) return;
    GUIManager::InputEnable(self.Get());
    self->ClaimButtonAction();
  });
}
void MoneyFlyingPopup::ClaimButtonAction() {
  // A second payment is refused, and then the claim and the result event are left out too.
  if (!PayReward(Coins, "reward_flying")) return;
  ProposalManager::Instance()->ClaimMoneyFlyingCoins(false);
  GameManager::Instance()->SendResultEvent("close", Coins);
}

void MoneyFlyingPopup::ClaimXButton_OnClick() {
  constexpr auto kReason = "level_finish_extra_reward";
  if (IsAdFreePopup) {
    GetVideoReward(kReason);
    GameManager::Instance()->SendResultEvent("get_x2_free", MultipliedCoins);
  } else {
    using enum GUIMoneyPopupMultiplierType;
    // The placement follows the multiplier on offer, so X4 uses "X4ResultCoins". The lambda runs
    // only if the video was watched.
    ShowVideo({{X2, "X2ResultCoins"}, {X4, "X4ResultCoins"}, {X6, "X6ResultCoins"}, {X8, "X8ResultCoins"}}, [this] {
      GetVideoReward(kReason);
      GameManager::Instance()->SendResultEvent("get_x2", MultipliedCoins);
    });
  }
  ProposalManager::Instance()->ClaimMoneyFlyingCoins(true);
}
