/*
 * Checks when a daily gift may be claimed, which gift comes next and what it is worth, first on
 * the manager alone and then through the gift screen of a whole game. The date of the last claim
 * and the number of the current gift live in preferences, so the tests set up a day by writing
 * them. A claim on the screen moves the number on, closes the gift for the day and leads to the
 * menu or to the roulette.
 */
#include "economy/gifts/gift_manager.h"

#include "core/gui/gui_screen_manager.h"
#include "economy/record/statistics_manager.h"
#include "economy/roulette/roulette_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/time/clock.h"
#include "tests/support/whole_game.h"
#include "ui/gifts/daily_gift_screen.h"

namespace {
using std::chrono::hours;

class GiftsTest : public testing::Test {
 protected:
  GiftManager& Open() {
    world_.Instantiate(*Asset<Template>("templates/managers/economy.json"));
    return *GiftManager::Instance();
  }
  // A negative ago puts the last claim into the future.
  static void SetLast(TimeSpan ago) { CustomPrefs::SetDateTime("last_daily_gift_date_key", DateTime::Now() - ago); }
  Services services_;
  World world_{services_};
};

TEST_F(GiftsTest, OneWholeDayLiesBetweenTwo) {
  auto& gifts = Open();
  EXPECT_TRUE(gifts.IsDailyGiftAvailable());  // a new player's
  for (const auto& [ago, isAvailable] : std::map<int, bool>{{23, false}, {25, true}, {500, true}}) {
    SetLast(hours(ago));
    EXPECT_EQ(gifts.IsDailyGiftAvailable(), isAvailable) << ago;
  }
  // Without mending, the wait would be 524 hours. Asking for the gift has to pull the stored date
  // back to now at the latest, which leaves 24 hours at most.
  SetLast(hours(-500));  // claimed while the clock was ahead
  EXPECT_FALSE(gifts.IsDailyGiftAvailable());
  EXPECT_LE(gifts.NextDailyGiftDate() - DateTime::Now(), TimeSpan(hours(24)));
  EXPECT_LE(CustomPrefs::GetDateTime("last_daily_gift_date_key"), DateTime::Now());
}

TEST_F(GiftsTest, CalendarsFollowEachOtherAndTheLastRepeats) {
  auto& gifts = Open();
  const auto first = gifts.CurrentGiftsSequence();
  const auto claim = [](int count) {
    while (count-- > 0) DailyGiftScreenEvents::OnGiftClaimed.Raise();
  };
  // A calendar holds 15 gifts, numbered 0 to 14. After 14 claims the last one is still open; the
  // fifteenth claim goes on to number 0 of the next calendar.
  claim(14);
  EXPECT_EQ(gifts.CurrentDailyGiftNumber(), 14);
  EXPECT_EQ(gifts.CurrentGiftsSequence(), first);
  claim(1);
  EXPECT_EQ(gifts.CurrentDailyGiftNumber(), 0);
  const auto second = gifts.CurrentGiftsSequence();
  EXPECT_NE(second, first);
  claim(15);
  EXPECT_EQ(gifts.CurrentGiftsSequence(), second);
  // A stored number beyond the calendar is held at its last gift.
  CustomPrefs::SetInt("current_daily_gift_number", 99);
  EXPECT_EQ(gifts.CurrentDailyGiftNumber(), 14);
}

TEST_F(GiftsTest, PayRoundSumsAndFillUpShortCalendars) {
  // Two gifts are given where 15 are needed; the rest is filled, and the last place gets
  // CoinsSmall.
  const Template broken("gifts", R"({"name": "gifts", "components": [{"type": "GiftManager", "cellsInfo": [],
      "giftsSequences": [["Chest", "GemsSmall"]]}]})");
  auto& gifts = *world_.Instantiate(broken).Get<GiftManager>();
  EXPECT_EQ(gifts.CurrentGiftsSequence().size(), 15u);
  EXPECT_EQ(gifts.CurrentGiftsSequence().back(), DailyGiftCellType::CoinsSmall);
  world_.Instantiate(*Asset<Template>("templates/economy/upgrades.json"));
  const float price = UpgradeManager::Instance()->AverageUpgradesPrice();
  // Twice the average upgrade price, rounded up to a whole hundred: an average of 1234 gives 2468
  // and so 2500 coins. The upgrades have to be in the world first.
  const int coins = gifts.RewardByType(DailyGiftCellType::CoinsMedium);
  EXPECT_EQ(coins % 100, 0);
  EXPECT_GE(static_cast<float>(coins), price * 2);
  EXPECT_LT(static_cast<float>(coins), price * 2 + 100);
  EXPECT_EQ(gifts.RewardByType(DailyGiftCellType::GemsLarge), 10);
  EXPECT_EQ(gifts.RewardByType(DailyGiftCellType::Chest), 0);
}

class GiftScreenTest : public WholeGame {
 protected:
  void OpenOn(int day) {
    CustomPrefs::SetInt("current_daily_gift_number", day);
    Open();
    GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::DailyGift, "test");
    StepFor(2);
  }
  static bool IsOpen(GUIScreenType type) { return GUIScreenManager::Instance()->ScreenByType(type) != nullptr; }
  static DailyGiftScreen& Screen() {
    return *GUIScreenManager::Instance()->ScreenByType<DailyGiftScreen>(GUIScreenType::DailyGift);
  }
  static void Claim() { Screen().GetNode().Find("panel/today/claim")->Get<Button>()->OnClick(); }
};

TEST_F(GiftScreenTest, PaysOnceAndReturnsToTheMenu) {
  OpenOn(2);
  Claim();
  // Still 3 gems, not 6.
  Claim();
  EXPECT_EQ(StatisticsManager::Instance()->Gems(), 3);
  EXPECT_FALSE(GiftManager::Instance()->IsDailyGiftAvailable());
  StepFor(3);
  EXPECT_TRUE(IsOpen(GUIScreenType::Menu));
  EXPECT_FALSE(IsOpen(GUIScreenType::DailyGift));
}
TEST_F(GiftScreenTest, BackTakesNoSpinAway) {
  OpenOn(4);
  Claim();
  // The spin is secured at the claim, as a small coin prize that is owed until the wheel has been
  // turned. Going back therefore leads to the wheel, not to the menu.
  const auto owed = CustomPrefs::GetObjectValue<RoulettePrize>("roulette_prize");  // if the game ends before the wheel
  EXPECT_GT(owed.amount, 0);
  EXPECT_EQ(owed.amount, RouletteManager::Instance()->CoinsRewardByType(RouletteRewardType::CoinsSmall));
  Screen().ApplyBackAction();
  StepFor(2);
  EXPECT_TRUE(IsOpen(GUIScreenType::Roulette));
  EXPECT_EQ(GiftManager::Instance()->CurrentDailyGiftNumber(), 5);
}
TEST_F(GiftScreenTest, BackLeavesTheGiftForLater) {
  OpenOn(0);
  // Fetched before going back and held as a Ref, since the button may be gone by the time of the
  // click.
  const Ref<Button> claim = Screen().GetNode().Find("panel/today/claim")->Get<Button>();
  Screen().ApplyBackAction();
  if (claim) claim->OnClick();  // on its way out
  StepFor(3);
  EXPECT_TRUE(IsOpen(GUIScreenType::Menu));
  EXPECT_TRUE(GiftManager::Instance()->IsDailyGiftAvailable());
}
}  // namespace
