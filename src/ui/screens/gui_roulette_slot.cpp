/*
 * Fills one slot of the wheel: it settles what the prize is and shows the matching text and
 * picture. InitSlot has to run before the rest, because Prize returns what it stored and
 * PrepareSlot depends on the winner mark it sets. Coins and gems go straight to ShowPrize, while
 * upgrades, boosters and jokes take a helper that ends there too.
 */
#include "ui/screens/gui_roulette_slot.h"

#include "core/keys/localization_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/localization_manager.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/upgrades/upgrade_manager.h"

template struct Registered<GUIRouletteSlot>;

void GUIRouletteSlot::InitSlot(RouletteSlotType slotType, const RouletteRewardInfo& sourceInfo) {
  isWinnerSlot_ = slotType == RouletteSlotType::Winner;
  prize_.type = sourceInfo.type;
  const std::string prefix = LocalizationManager::GetTextByKey(LocalizationKeys::ROULETTE_SLOT_PREFIX);
  switch (prize_.type) {
    case RouletteRewardType::CoinsJackpot:
      // The jackpot adds a shine of its own, then falls through to share the amount and text of
      // the other coins.
      effect_.Play(ParticleSystemKeys::ROULETTE_SCREEN_SUPER_GOLD_SHINE_IDLE, *effectParentTransform);
      [[fallthrough]];
    case RouletteRewardType::CoinsSmall:
    case RouletteRewardType::CoinsMedium:
    case RouletteRewardType::CoinsLarge:
      prize_.amount = RouletteManager::Instance()->CoinsRewardByType(prize_.type);
      return ShowPrize(prefix + LocalizationManager::FormatNumber(prize_.amount), sourceInfo.sprite);
    case RouletteRewardType::GemsMedium:
    case RouletteRewardType::GemsJackpot:
      // Gems take their amount from the given info, whereas coins ask RouletteManager for it by
      // type.
      prize_.amount = sourceInfo.fixedReward;
      return ShowPrize(prefix + LocalizationManager::FormatNumber(prize_.amount), sourceInfo.sprite);
    case RouletteRewardType::Upgrade:
      return ShowUpgrade();
    case RouletteRewardType::Booster:
      return ShowBooster();
    case RouletteRewardType::Emoji:
      return ShowJoke(*emojiAnimation, LocalizationKeys::ROULETTE_REWARD_EMOJI,
                      ParticleSystemKeys::ROULETTE_SCREEN_POOP);
    case RouletteRewardType::Penguin:
      return ShowJoke(*penguinAnimation, LocalizationKeys::ROULETTE_REWARD_PENGUIN,
                      ParticleSystemKeys::ROULETTE_SCREEN_PENGUIN);
    case RouletteRewardType::None:
      return ShowPrize("", {});
  }
}

void GUIRouletteSlot::ShowPrize(const std::string& text, const Asset<Texture>& picture) {
  rewardLabel->SetText(text);
  rewardImage->texture = picture;
  // Jokes and blank slots pass no picture; the image node is then switched off, or an empty image
  // would stay in the slot.
  rewardImage->GetNode().SetActive(static_cast<bool>(picture));
}
void GUIRouletteSlot::ShowJoke(Node& animation, const std::string& textKey, const std::string& effect) {
  ShowPrize(LocalizationManager::GetTextByKey(textKey), {});
  animation.SetActive(true);
  effect_.Play(effect, *effectParentTransform);
}
void GUIRouletteSlot::ShowUpgrade() {
  // Null means that no upgrade can be given. The slot then stays blank, though prize_ keeps the
  // type Upgrade.
  if (const UpgradeInfo* upgrade = UpgradeManager::Instance()->GetRandomUpgradeReward()) {
    prize_.upgrade = upgrade->Type();
    return ShowPrize(LocalizationManager::GetTextByKey(upgrade->RouletteText()), upgrade->Sprite());
  }
  CustomDebug::LogError("No upgrade available!");
  ShowPrize("", {});
}
void GUIRouletteSlot::ShowBooster() {
  const auto boosters = BoostersInventory::Instance();
  prize_.booster = boosters->GetRandomUnlockedBooster();
  // With no unlocked booster the slot is blank and prize_.booster stays empty, so a reader of
  // Prize must test it.
  if (!prize_.booster) return ShowPrize("", {});
  ShowPrize(boosters->GetBoosterLocalizedName(*prize_.booster), boosters->GetBoosterIconSprite(*prize_.booster));
}

void GUIRouletteSlot::PrepareSlot() {
  // The winner keeps its picture and its running effect while the others fade.
  if (isWinnerSlot_) return;
  _hideDoTweenAnimation->SetEndState();
  effect_.Stop();
}
