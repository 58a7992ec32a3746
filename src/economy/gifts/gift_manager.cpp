/*
 * Works out which gift is next, when it can be claimed and what it pays. The player's place is
 * kept in two stored counters, the day and the number of finished calendars, and the wait runs
 * from the stored date of the last claim. The claim event of the daily gift screen moves the day
 * on and starts the wait anew. RegisterInstance first brings each calendar to GIFTS_COUNT days, so
 * that a clamped day number can index it.
 */
#include "economy/gifts/gift_manager.h"

#include "core/gui/screen_events.h"
#include "core/util/common_utility.h"
#include "economy/upgrades/upgrade_manager.h"

template struct Registered<GiftManager>;

namespace {
constexpr auto kLastDateKey = "last_daily_gift_date_key";
constexpr TimeSpan kInterval = std::chrono::days(GiftManager::DAYS_BETWEEN_DAILY_GIFTS);
}  // namespace

void GiftManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  for (std::size_t i = 0; i < giftsSequences.size(); ++i) {
    if (giftsSequences[i].size() == GIFTS_COUNT) continue;
    CustomDebug::LogError("{} gift sequence element count not equal to {}", i, GIFTS_COUNT);
    // Works both ways: a calendar that is too short is filled up with small coin gifts, one that
    // is too long loses its last days.
    giftsSequences[i].resize(GIFTS_COUNT, DailyGiftCellType::CoinsSmall);
  }
}
void GiftManager::OnEnable() { Listen(DailyGiftScreenEvents::OnGiftClaimed, &GiftManager::OnGiftClaimed); }

// ---- the calendar ----
const GiftManager::Sequence& GiftManager::CurrentGiftsSequence() const {
  static const Sequence kPlain(GIFTS_COUNT, DailyGiftCellType::CoinsSmall);
  if (giftsSequences.empty()) return kPlain;
  const int last = static_cast<int>(giftsSequences.size()) - 1;
  // With 3 calendars and 5 of them finished, the index is held at 2, the last one.
  return giftsSequences[static_cast<std::size_t>(std::clamp(completedDailyGiftsSequencesCount_.Get(), 0, last))];
}
// Claimed while the clock was ahead, the next gift would wait for that date.
DateTime GiftManager::LastDailyGiftDate() const {
  const DateTime now = DateTime::Now();
  // Without a stored claim the last one counts as two days ago. The next gift was then due
  // yesterday, so a new player can claim at once.
  const DateTime last = CustomPrefs::GetDateTime(kLastDateKey, now - 2 * kInterval);
  if (last <= now) return last;
  CustomPrefs::SetDateTime(kLastDateKey, now);
  return now;
}
void GiftManager::RemoveDay() {
  CustomPrefs::SetDateTime(kLastDateKey, LastDailyGiftDate() - std::chrono::days(1));
  OnNextDailyGiftDateChanged.Raise();
}
// The wait is a full 24 hours from the claim, not until midnight.
DateTime GiftManager::NextDailyGiftDate() const { return LastDailyGiftDate() + kInterval; }
bool GiftManager::IsDailyGiftAvailable() const { return DateTime::Now() >= NextDailyGiftDate(); }

void GiftManager::OnGiftClaimed() {
  // Days run from 0 to 14. After day 14, 15 % 15 gives 0, which starts the next calendar and
  // counts this one as finished.
  const int next = (CurrentDailyGiftNumber() + 1) % GIFTS_COUNT;
  if (next == 0) completedDailyGiftsSequencesCount_ += 1;
  currentDailyGiftNumber_ = next;
  CustomPrefs::SetDateTime(kLastDateKey, DateTime::Now());
  // Raised last, so that listeners who ask for the next date already get the new one.
  OnNextDailyGiftDateChanged.Raise();
}

// ---- a day ----
int GiftManager::RewardByType(DailyGiftCellType cellType) const {
  const auto coins = [](float multiplier) {
    constexpr float kRoundTo = 100;
    return static_cast<int>(
        CommonUtility::RoundToValue(multiplier * UpgradeManager::Instance()->AverageUpgradesPrice(), kRoundTo));
  };
  switch (cellType) {
    case DailyGiftCellType::CoinsSmall:
      return coins(coinsSmallRewardMultiplier);
    case DailyGiftCellType::CoinsMedium:
      return coins(coinsMediumRewardMultiplier);
    case DailyGiftCellType::CoinsLarge:
      return coins(coinsLargeRewardMultiplier);
    case DailyGiftCellType::GemsSmall:
      return gemsSmallReward;
    case DailyGiftCellType::GemsMedium:
      return gemsMediumReward;
    case DailyGiftCellType::GemsLarge:
      return gemsLargeReward;
    // Chest and None end up here: a chest has no amount of its own in this method.
    default:
      return 0;
  }
}
const DailyGiftCellInfo* GiftManager::CellInfoByType(DailyGiftCellType cellType, DailyGiftCellDayType dayType) const {
  for (const auto& info : cellsInfo)
    if (info.cellType == cellType && info.dayType == dayType) return &info;
  CustomDebug::LogError("Some problem with daily gift info {} {}", NameOf(cellType), NameOf(dayType));
  // A missing look is logged and replaced by the first one. Only an empty cellsInfo gives null,
  // and callers have to expect it.
  return cellsInfo.empty() ? nullptr : &cellsInfo.front();
}
