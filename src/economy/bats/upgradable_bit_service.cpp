/*
 * Moves the player along an ordered track of bats, where his level is an index into the track and
 * the bat follows from the level. Initialize binds the remote values, lays the track from them or
 * from the provider, and only then places the player. An upgrade takes the price of the next step,
 * raises and saves the level and tells the listeners.
 */
#include "economy/bats/upgradable_bit_service.h"

#include "core/gui/gui_popup_manager.h"
#include "economy/bats/remote_list.h"
#include "economy/record/statistics_manager.h"
#include "services/remote_config/remote_config_service.h"

namespace {
constexpr auto kLevel = "current_bit_level_progress", kTutorial = "upgradable_bit_tutorial_finished",
               kViewed = "upgradable_bit_notification_viewed", kReceivedBits = "received_bit_types";

bool IsCurrency(BitUnlockType type) { return type == BitUnlockType::Coins || type == BitUnlockType::Gems; }
bool CanPay(const BitPrice& price) {
  const auto record = StatisticsManager::Instance();
  const auto amount = static_cast<float>(price.Price);
  switch (price.UnlockType) {
    // These cost nothing, whatever amount stands in the price.
    case BitUnlockType::None:
    case BitUnlockType::Default:
      return true;
    case BitUnlockType::Coins:
      return record->Coins() >= amount;
    case BitUnlockType::Gems:
      return record->Gems() >= amount;
    default:
      return false;
  }
}
}  // namespace

UpgradableBitService::UpgradableBitService(IBitProvider& provider, RemoteConfigService& remoteConfigService,
                                           CustomAdvertisingManager& ads, const InGameAbTestData& adSettings)
    : BitServiceBase(provider, ads, adSettings), remoteConfigService_(remoteConfigService) {}
UpgradableBitService::~UpgradableBitService() { remoteConfigService_.Unbind(this); }

Task<> UpgradableBitService::Initialize() {
  remoteConfigService_.Bind(*this);
  LayTrack();
  bonuses_.Override(BitInfosConfig);
  isTutorialFinished_ = CustomPrefs::GetBool(kTutorial);
  // Needs the track. For a player without a saved level it also replaces the tutorial flag just
  // read.
  PlacePlayer();
  FollowResults();
  co_return;
}
void UpgradableBitService::LayTrack() {
  track_ = ReadRemoteList<Step>("UpgradeBitPriceConfigs", BatPriceConfigs);
  // The steps that remain close up, and the levels with them: if the second of three is dropped,
  // level 1 is the third bat.
  std::erase_if(track_, [](const Step& step) { return step.type == BitType::None || step.price < 0; });
  if (!track_.empty()) return;
  // With no usable remote step the provider's order is the track; a bat that is not sold for coins
  // takes its gems price.
  for (const BitInfo& bit : provider_.BitInfos())
    track_.push_back(
        {bit.type, bit.unlockType, bit.unlockType == BitUnlockType::Coins ? bit.priceCoins : bit.priceGems});
}
// Who collected bats before stands at the farthest one that he owns.
void UpgradableBitService::PlacePlayer() {
  if (CustomPrefs::HasKey(kLevel)) {
    // A level past the end is kept as it is, so a track that grows again gives the player his
    // place back.
    currentBitLevel_ = std::max(0, CustomPrefs::GetInt(kLevel));
    return TakeBitOfLevel();
  }
  // Who has a list of collected bats gets the tutorial; a new player counts as having finished it.
  SetTutorialFinished(!CustomPrefs::HasKey(kReceivedBits));
  const auto owned = CustomPrefs::GetObjectValue<std::vector<BitType>>(kReceivedBits);
  const auto last = std::find_if(track_.rbegin(), track_.rend(),
                                 [&](const Step& step) { return std::ranges::find(owned, step.type) != owned.end(); });
  // Turns the reverse iterator into an index: on a track of five, a hit at index 2 gives rend -
  // last = 3, and less 1 that is 2.
  SetCurrentBitLevel(last == track_.rend() ? 0 : static_cast<int>(track_.rend() - last) - 1);
}
void UpgradableBitService::SetCurrentBitLevel(int level) {
  // Set before the bat, so that a listener of OnBitChanged sees the new level.
  currentBitLevel_ = level;
  TakeBitOfLevel();
  CustomPrefs::SetInt(kLevel, level, true);
}
void UpgradableBitService::TakeBitOfLevel() {
  // On a track of four, level 6 takes index 3. An empty track leaves the bat as it was.
  if (!track_.empty()) SetCurrentBitType(track_[std::min<std::size_t>(currentBitLevel_, track_.size() - 1)].type);
}
void UpgradableBitService::SetCurrentBitType(BitType type) {
  if (std::exchange(currentBitType_, type) != type) OnBitChanged.Raise();
}

// ---- the next bat ----
const UpgradableBitService::Step* UpgradableBitService::NextStep() const {
  const auto next = static_cast<std::size_t>(currentBitLevel_) + 1;
  // Null at the end of the track, and also when the provider lacks the next bat: it is not
  // skipped.
  return next < track_.size() && provider_.FindBitInfo(track_[next].type) ? &track_[next] : nullptr;
}
const BitInfo* UpgradableBitService::GetNextBitInfo() const {
  const Step* step = NextStep();
  return step ? provider_.FindBitInfo(step->type) : nullptr;
}
BitPrice UpgradableBitService::PriceOf(const Step& step) const {
  if (IsCurrency(step.unlockType)) return {step.unlockType, step.price};
  // The step names no currency, so the bat's own applies to the step's amount: 200 for a bat sold
  // for coins is 200 coins.
  const BitInfo* bit = provider_.FindBitInfo(step.type);
  return {bit ? bit->unlockType : BitUnlockType::Gems, step.price};
}
BitPrice UpgradableBitService::GetNextBitPrice() const {
  const Step* step = NextStep();
  return step ? PriceOf(*step) : BitPrice{};
}
BitPrice UpgradableBitService::GetBitPrice(BitType type) const {
  if (const auto step = std::ranges::find(track_, type, &Step::type); step != track_.end()) return PriceOf(*step);
  const BitInfo* bit = provider_.FindBitInfo(type);
  return bit ? OwnPrice(*bit) : BitPrice{};
}
bool UpgradableBitService::IsPossibleUpgrade() const { return IsAvailableUpgrade() && CanPay(GetNextBitPrice()); }

bool UpgradableBitService::TryUpgradeBit() {
  if (!IsPossibleUpgrade()) return false;
  // Bat and price are taken before the level rises; afterwards the same calls would speak of the
  // step after.
  const BitInfo& bit = *GetNextBitInfo();
  const auto [currency, price] = GetNextBitPrice();
  SetNotificationViewed();
  const auto record = StatisticsManager::Instance();
  std::string reason;
  if (currency == BitUnlockType::Gems) {
    record->DecreaseGems(static_cast<float>(price), bit.beatingCharacterSkinName, "pay_bits");
    reason = "bought_gems";
  } else if (currency == BitUnlockType::Coins) {
    record->DecreaseCoins(static_cast<float>(price), bit.beatingCharacterSkinName, "pay_bits");
    reason = "bought_coins";
  }
  SetCurrentBitLevel(currentBitLevel_ + 1);  // also saves what was paid
  OnBitChangeAnalytic.Raise(bit, reason);
  SetNewBitReceived(true);
  return true;
}

// ---- what the player has seen ----
void UpgradableBitService::ShowWindow(const std::string& reason) {
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::BitsUpgradingPopup, reason, {.isDuplicationAllowed = true});
}
void UpgradableBitService::SetTutorialFinished(bool isFinished) {
  isTutorialFinished_ = isFinished;
  CustomPrefs::SetBool(kTutorial, isFinished, true);
}
// Stores whether an upgrade is in reach now, not a plain true.
void UpgradableBitService::SetNotificationViewed() { CustomPrefs::SetBool(kViewed, IsPossibleUpgrade(), true); }
void UpgradableBitService::DeleteSave() {
  // The fields in memory stay. The list of collected bats stays too, so the next Initialize places
  // the player by it again.
  for (const char* key : {kLevel, kTutorial, kViewed}) CustomPrefs::DeleteKey(key);
}
