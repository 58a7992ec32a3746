/*
 * Builds a wheel whose winner is settled before it stops: Show starts the clip, fills the slots,
 * hands the winning prize to RouletteManager and sets the text. After that the clip's events lead:
 * Switch_Sound clicks and vibrates, Fade_Start dims the losers and celebrates the winner, and
 * Spin_End pays and leaves. The slots hang on bones of the animated skeleton, so no code here
 * moves them. CreateSlots must find a Winner entry in slotsInfo, since rewardSlot_ is read right
 * after it.
 */
#include "ui/screens/roulette_screen.h"

#include "core/audio/audio_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/keys/audio_keys.h"
#include "core/keys/localization_keys.h"
#include "core/keys/particle_system_keys.h"
#include "core/util/localization_manager.h"
#include "economy/roulette/roulette_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/math/random.h"
#include "engine/platform/input.h"
#include "engine/time/waits.h"

template struct Registered<RouletteScreen>;

void RouletteScreen::OnEnable() {
  Listen(rouletteAnimation->Player().event,
         [this](const Clip&, const std::string& event) { RouletteAnimation_OnEvent(event); });
  // The flag gathers presses, so a later move or release does not wipe out a tap before
  // PayAndLeave looks at it.
  Listen(Input::pointer, [this](const PointerEvent& event) { isTapped_ |= event.phase == PointerPhase::Down; });
}

void RouletteScreen::Show(const ShowRequest& request) {
  rouletteAnimation->Play(animationName, false);
  AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::ROULETTE_START);
  // The fake has to be placed first, because CreateSlots reads the slot types as it builds.
  AddFakeSlot();
  CreateSlots();
  // The prize is stored now, since PayPrize is later called without naming one.
  RouletteManager::Instance()->KeepPrize(rewardSlot_->Prize());
  wonLabel->SetText(LookOf(*rewardSlot_).won);
  GUIScreen::Show(request);
}

// ---- the slots ----
void RouletteScreen::AddFakeSlot() {
  // With a chance of 0.3, a draw of 0.2 goes on to place a fake, while 0.3 or more leaves the
  // slots as they are.
  if (Random::Unit() >= RouletteManager::Instance()->FakeItemChance()) return;
  // These point into slotsInfo, so the pick below changes the entry that CreateSlots will read,
  // not a copy.
  std::vector<RouletteSlotInfo*> nearby;
  for (auto& slot : slotsInfo)
    if (slot.type == RouletteSlotType::Nearby) nearby.push_back(&slot);
  if (!nearby.empty()) Random::Pick(nearby)->type = RouletteSlotType::FakeItem;
}

void RouletteScreen::CreateSlots() {
  const auto roulette = RouletteManager::Instance();
  auto previousType = RouletteRewardType::None;
  for (const auto& [bone, type] : slotsInfo) {
    Node& node = GetWorld().Instantiate(*slotTemplate, *slotsParent);
    node.Add<BoneFollower>([&, name = bone](BoneFollower& follower) {
      follower.skeleton = rouletteAnimation;
      follower.bone = name;
    });
    // A common slot is drawn with the type of the slot before it at hand. The winner gets None
    // instead, so its draw does not depend on its neighbour.
    const auto prize = type == RouletteSlotType::FakeItem ? roulette->GenerateFakeReward()
                       : type == RouletteSlotType::Winner ? roulette->GenerateCommonReward(RouletteRewardType::None)
                                                          : roulette->GenerateCommonReward(previousType);
    previousType = prize.type;
    auto* slot = node.Get<GUIRouletteSlot>();
    slot->InitSlot(type, prize);
    if (type == RouletteSlotType::Winner) rewardSlot_ = slot;
    cachedSlots_.emplace_back(slot);
  }
}

// Called twice for the same winner: Show takes the text, FadeLosers the effect and the sounds.
RouletteScreen::WinnerLook RouletteScreen::LookOf(const GUIRouletteSlot& winner) const {
  const RoulettePrize& prize = winner.Prize();
  const auto text = [](const char* key) { return LocalizationManager::GetTextByKey(key); };
  const auto coins = [&] {
    return fmt::format("{} {}", LocalizationManager::FormatNumber(prize.amount),
                       text(LocalizationKeys::ROULETTE_LABELWIN_POSTFIX_COINS));
  };
  const auto gems = [&] {
    return fmt::format("{} {}", prize.amount, text(LocalizationKeys::ROULETTE_LABELWIN_POSTFIX_GEMS));
  };
  switch (prize.type) {
    case RouletteRewardType::CoinsSmall:
      return {ParticleSystemKeys::ROULETTE_SCREEN_COINS_SMALL, AudioKeys::UI::ROULETTE_COINS_SMALL, "", coins()};
    case RouletteRewardType::CoinsMedium:
      return {ParticleSystemKeys::ROULETTE_SCREEN_COINS_MEDIUM, AudioKeys::UI::ROULETTE_COINS_MEDIUM, "", coins()};
    case RouletteRewardType::CoinsLarge:
      return {ParticleSystemKeys::ROULETTE_SCREEN_COINS_LARGE, AudioKeys::UI::ROULETTE_COINS_LARGE, "", coins()};
    case RouletteRewardType::CoinsJackpot:
      return {ParticleSystemKeys::ROULETTE_SCREEN_SUPER_GOLD_RECEIVE, AudioKeys::UI::ROULETTE_COINS_LARGE,
              AudioKeys::UI::ANNOUNCER_AMAZING_KICK, coins()};
    case RouletteRewardType::Upgrade: {
      const UpgradeInfo* upgrade = UpgradeManager::Instance()->GetUpgradeInfo(prize.upgrade);
      // If the upgrade has no info, the name is left out together with its space, and the general
      // words stand alone.
      const std::string name = upgrade ? text(upgrade->RouletteText().c_str()) + " " : "";
      return {ParticleSystemKeys::ROULETTE_SCREEN_UPGRADE, AudioKeys::UI::ROULETTE_COINS_LARGE, "",
              name + text(LocalizationKeys::ROULETTE_LABEL_PREFIX)};
    }
    case RouletteRewardType::GemsMedium:
      return {ParticleSystemKeys::ROULETTE_SCREEN_GEMS_SMALL, AudioKeys::UI::ROULETTE_COINS_SMALL, "", gems()};
    case RouletteRewardType::GemsJackpot:
      return {ParticleSystemKeys::ROULETTE_SCREEN_GEMS_LARGE, AudioKeys::UI::ROULETTE_COINS_SMALL, "", gems()};
    case RouletteRewardType::Booster:
      return {ParticleSystemKeys::ROULETTE_SCREEN_UPGRADE, AudioKeys::UI::ROULETTE_COINS_LARGE, "",
              text("boosters.received")};
    default:
      // Jokes and blank prizes keep the text that the label already has. They need no effect from
      // here, as a joke started its own in InitSlot.
      return {"", "", "", wonLabel->Text()};
  }
}

// ---- the spin ----
void RouletteScreen::RouletteAnimation_OnEvent(const std::string& event) {
  if (event == "Switch_Sound") {
    AudioManager::Instance()->PlayAudioWithKey(AudioKeys::UI::ROULETTE_SPIN);
    VibrationManager::Instance()->PlayVibration(switchSlotVibrationType);
  }
  if (event == "Fade_Start") FadeLosers();
  if (event == "Spin_End") Start(PayAndLeave());
}

void RouletteScreen::FadeLosers() {
  // Taps made during the spin are forgotten, so they cannot cut short the sight of the prize. A
  // tap from here on counts, even before Spin_End, and PayAndLeave then leaves without waiting.
  isTapped_ = false;
  for (const auto& tween : _hideDoTweenAnimations) tween->SetEndState();
  _showDoTweenAnimation->SetEndState();
  for (const auto& slot : cachedSlots_) slot->PrepareSlot();
  const auto look = LookOf(*rewardSlot_);
  if (!look.effect.empty())
    ParticleSystemManager::Instance()->PlaySystemOnce(look.effect, &rewardSlot_->RewardSpriteParentTransform());
  AudioManager::Instance()->PlayAudioWithKey(look.sound);
  AudioManager::Instance()->PlayAudioWithKey(look.jackpotSound);
}

Task<> RouletteScreen::PayAndLeave() {
  // Paid before the wait, so the reward does not depend on how or when the screen closes.
  RouletteManager::Instance()->PayPrize();
  // With a timeOpen of 4, a spin that ends at 20 leaves at 24, or sooner on a tap. This clock is
  // the scaled one, so a slowed game stretches the wait.
  const double latest = Clock::Main().Now() + timeOpen;
  co_await Until([=, this] { return isTapped_ || Clock::Main().Now() + kTimeTolerance >= latest; });
  GUIScreenManager::Instance()->HideCurrentScreen({}, {.isNeedSwitchPlane = true});
}
