#include "ui/screens/gui_roulette_slot.h"

#include "economy/boosters/boosters_inventory.h"
#include "economy/roulette/roulette_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "ui/localization_manager.h"

template struct Registered<GUIRouletteSlot>;

void GUIRouletteSlot::InitSlot(RouletteSlotType slotType, const RouletteRewardInfo& sourceInfo) {
  isWinnerSlot_ = slotType == RouletteSlotType::Winner;
  rewardType_ = sourceInfo.type;
  const std::string prefix = LocalizationManager::GetTextByKey("ui.roulette.slot.prefix");
  switch (rewardType_) {
    case RouletteRewardType::CoinsJackpot:
      effect_.Play("FxRouletteScreenSuperGoldShineIdle", *effectParentTransform);
      [[fallthrough]];
    case RouletteRewardType::CoinsSmall:
    case RouletteRewardType::CoinsMedium:
    case RouletteRewardType::CoinsLarge:
      return ShowPrize(prefix + std::to_string(RouletteManager::Instance()->CoinsRewardByType(rewardType_)),
                       sourceInfo.sprite);
    case RouletteRewardType::GemsMedium:
    case RouletteRewardType::GemsJackpot:
      return ShowPrize(prefix + std::to_string(sourceInfo.fixedReward), sourceInfo.sprite);
    case RouletteRewardType::Upgrade:
      return ShowUpgrade();
    case RouletteRewardType::Booster:
      return ShowBooster();
    case RouletteRewardType::Emoji:
      return ShowJoke(*emojiAnimation, "ui.roulette.reward.emoji", "FxRouletteScreenPoop");
    case RouletteRewardType::Penguin:
      return ShowJoke(*penguinAnimation, "ui.roulette.reward.penguin", "FxRouletteScreenPenguin");
    case RouletteRewardType::None:
      return ShowPrize("", {});
  }
}

void GUIRouletteSlot::ShowPrize(const std::string& text, const Asset<Texture>& picture) {
  rewardLabel->SetText(text);
  rewardImage->texture = picture;
  rewardImage->GetNode().SetActive(static_cast<bool>(picture));
}
void GUIRouletteSlot::ShowJoke(Node& animation, const std::string& textKey, const std::string& effect) {
  ShowPrize(LocalizationManager::GetTextByKey(textKey), {});
  animation.SetActive(true);
  effect_.Play(effect, *effectParentTransform);
}
void GUIRouletteSlot::ShowUpgrade() {
  currentUpgradeInfo_ = UpgradeManager::Instance()->GetRandomUpgradeReward();
  if (currentUpgradeInfo_)
    return ShowPrize(LocalizationManager::GetTextByKey(currentUpgradeInfo_->RouletteText()),
                     currentUpgradeInfo_->Sprite());
  CustomDebug::LogError("No upgrade available!");
  ShowPrize("", {});
}
void GUIRouletteSlot::ShowBooster() {
  const auto boosters = BoostersInventory::Instance();
  rewardBoosterType_ = boosters->GetRandomUnlockedBooster();
  if (!rewardBoosterType_) return ShowPrize("", {});
  ShowPrize(boosters->GetBoosterLocalizedName(*rewardBoosterType_),
            boosters->GetBoosterIconSprite(*rewardBoosterType_));
}

void GUIRouletteSlot::PrepareSlot() {
  if (isWinnerSlot_) return;
  _hideDoTweenAnimation->SetEndState();
  effect_.Stop();
}
