/*
 * Describes the daily gifts: the kinds of gift, how a day's cell looks, and the manager that knows
 * the player's progress. The calendars, looks and amounts are reflected fields, while progress
 * sits in two Stored counters and a date of the last claim. Screens read from the manager and
 * redraw on OnNextDailyGiftDateChanged; they have no public method for claiming, since the manager
 * listens for the claim itself.
 */
#pragma once
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"
#include "engine/math/color.h"
#include "engine/render/texture.h"

ENUM(DailyGiftCellType, None = 0, CoinsSmall = 1, CoinsMedium = 2, CoinsLarge = 3, Chest = 4, GemsSmall = 5,
     GemsMedium = 6, GemsLarge = 7)
ENUM(DailyGiftCellDayType, None = 0, Previous = 1, Current = 2, Next = 3)

// How a day of the calendar looks.
struct DailyGiftCellInfo {
  // Together with dayType this is the key by which CellInfoByType finds a look. If two entries
  // share the same pair, the first in the list wins.
  DailyGiftCellType cellType{};
  DailyGiftCellDayType dayType{};
  Asset<Texture> mainIconSprite;
  Vec2 mainIconSpriteScale{1, 1};
  std::string descriptionLabelTextKey;
  Color descriptionLabelColor, mainBackColor, secondaryColor;
  REFLECT(DailyGiftCellInfo, cellType, dayType, mainIconSprite, mainIconSpriteScale, descriptionLabelTextKey,
          descriptionLabelColor, mainBackColor, secondaryColor)
};

// The calendar of daily gifts, where the player stands in it, and what each day pays.
class GiftManager : public SingletonComponent<GiftManager> {
 public:
  static constexpr int GIFTS_COUNT = 15, DAYS_BETWEEN_DAILY_GIFTS = 1;
  using Sequence = std::vector<DailyGiftCellType>;
  REFLECT(GiftManager, cellsInfo, giftsSequences, coinsSmallRewardMultiplier, coinsMediumRewardMultiplier,
          coinsLargeRewardMultiplier, gemsSmallReward, gemsMediumReward, gemsLargeReward)

  static inline Event<> OnNextDailyGiftDateChanged;

  const Sequence& CurrentGiftsSequence() const;  // the last calendar repeats
  // The stored number is held within 0 to 14, so a stored 20 reads as 14 and never points past the
  // end of a calendar.
  int CurrentDailyGiftNumber() const { return std::clamp(currentDailyGiftNumber_.Get(), 0, GIFTS_COUNT - 1); }
  bool IsDailyGiftAvailable() const;
  DateTime NextDailyGiftDate() const;
  int RewardByType(DailyGiftCellType cellType) const;
  const DailyGiftCellInfo* CellInfoByType(DailyGiftCellType cellType, DailyGiftCellDayType dayType) const;

  void RemoveDay();  // for testers: the next gift comes a day earlier

  void OnEnable() override;

 protected:
  void RegisterInstance() override;

 private:
  // Const, but it may write: a date in the future is replaced in the store by the present one.
  DateTime LastDailyGiftDate() const;
  void OnGiftClaimed();

  std::vector<DailyGiftCellInfo> cellsInfo;
  std::vector<Sequence> giftsSequences;
  // Factors on the average price of upgrades, so coin gifts grow with it. The gem gifts below are
  // plain amounts.
  float coinsSmallRewardMultiplier = 1, coinsMediumRewardMultiplier = 2, coinsLargeRewardMultiplier = 4;
  int gemsSmallReward = 3, gemsMediumReward = 5, gemsLargeReward = 10;

  Stored<int> currentDailyGiftNumber_{"current_daily_gift_number"},
      completedDailyGiftsSequencesCount_{"completed_daily_gifts_sequences"};
};
