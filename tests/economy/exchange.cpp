/*
 * Plays the trade of coins for gems, both through the screens of a running game and directly on
 * its data. An exchange takes the coins at once but holds the gems back under
 * LastExchangeScreenPurchase until they land: after a delay, with the next exchange, on leaving
 * the screen or after a restart. Steps drive that delay, while the rest of a deal follows a
 * calendar clock that stands still until a test moves now_.
 */
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "economy/exchange/exchange_lots_data.h"
#include "economy/record/statistics_manager.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/whole_game.h"
#include "ui/exchange/exchange_screen.h"
#include "ui/screens/tap_hint.h"

namespace {
class ExchangeTest : public WholeGame {
 protected:
  ExchangeTest() {
    CustomPrefs::SetInt("matches_finished", 9);
    CustomPrefs::SetFloat("coins_count", 7000);
    // One past the border: 4000 does not open the exchange, 4001 does.
    CustomPrefs::SetFloat("max_distance", 4001);
    Clock::Main().utcNow = [this] { return now_; };
  }
  ExchangeLotsData& Data() { return services_.Get<ExchangeLotsData>(); }
  static float Gems() { return StatisticsManager::Instance()->Gems(); }
  static float Coins() { return StatisticsManager::Instance()->Coins(); }
  static void Press(GUIScreenType screen, const std::string& button) {
    GUIScreenManager::Instance()->ScreenByType(screen)->GetNode().Find(button)->Get<Selectable>()->OnClick();
  }
  // While the game steps the screen may not exist yet, hence the null check before IsShown.
  bool Arrives(GUIScreenType type) {
    return StepUntil([=] {
      const auto* screen = GUIScreenManager::Instance()->ScreenByType(type);
      return screen && screen->IsShown();
    });
  }
  static ExchangeLot& FirstLot() {
    return *GUIScreenManager::Instance()
                ->ScreenByType(GUIScreenType::Exchanger)
                ->GetNode()
                .GetAllInChildren<ExchangeLot>()[0];
  }
  // Of the menu: neither lies over the merchant.
  static void ExpectPlayHint(bool isShown) {
    auto& bar = GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Universal)->GetNode();
    EXPECT_EQ(bar.Find("common/help")->IsActiveInTree(), isShown);
    EXPECT_EQ(bar.Find("common/right/boosters")->Get<Selectable>()->IsInteractable(), isShown);
  }
  Clock::Calendar now_ = std::chrono::sys_days(std::chrono::year{2026} / 12 / 25);
};

TEST_F(ExchangeTest, TheFirstVisitLeadsOverTheLessonAndLeavingBringsTheGemsOnce) {
  Open();
  Press(GUIScreenType::Menu, "side/buttons/trade");
  ASSERT_TRUE(
      StepUntil([] { return GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::ExchangeIntroductionPopup); }));
  StepFor(1);
  GUIPopupManager::Instance()->GetLastOpenPopup()->GetNode().Find("panel/close")->Get<Selectable>()->OnClick();
  ASSERT_TRUE(Arrives(GUIScreenType::ExchangeTutorialScreen));
  StepFor(5);
  ExpectPlayHint(false);
  Press(GUIScreenType::ExchangeTutorialScreen, "continue");
  ASSERT_TRUE(Arrives(GUIScreenType::Exchanger));
  StepFor(2);
  GUIScreenManager::Instance()
      ->ScreenByType(GUIScreenType::Universal)
      ->GetNode()
      .GetAllInChildren<TapHint>()[0]
      ->EnableMiniHelp(true);  // planned before he left the menu
  ExpectPlayHint(false);
  // The second claim must find the deal taken: 7000 coins less one price of 2000 leave 5000, two
  // sales would leave 3000.
  for (int i = 0; i < 2; ++i) FirstLot().Claimed.Raise(FirstLot());  // a double tap
  EXPECT_EQ(Coins(), 5000);
  EXPECT_EQ(Gems(), 0);
  StepFor(1);
  // Leaving lands the 10 gems early, about three seconds after the claim, while the delay takes
  // more than four.
  Press(GUIScreenType::Exchanger, "buttons/back");
  StepFor(2);
  ExpectPlayHint(true);
  EXPECT_EQ(Gems(), 10);
  // Long enough for the delay to run out too, which must not pay again.
  StepFor(6);
  EXPECT_EQ(Gems(), 10);
  EXPECT_FALSE(Data().IsExchangeNotificationActive);
  now_ += std::chrono::hours(1);
  StepFor(2);
  EXPECT_TRUE(Data().IsExchangeNotificationActive);
}

TEST_F(ExchangeTest, GemsLandAfterAWhileOrWithTheNextExchangeOrAtTheNextStart) {
  Open();
  const auto lots = Data().Lots();
  ASSERT_EQ(lots.size(), 6u);
  EXPECT_FALSE(Data().Exchange(lots[2])) << "too dear";
  ASSERT_TRUE(Data().Exchange(lots[0]));
  StepFor(1);
  // The second exchange lands the first one's 10 gems at once and begins the wait for its own 25.
  // That wait ends between 4.4 and 4.6 seconds, at 35 gems in all.
  ASSERT_TRUE(Data().Exchange(lots[1]));
  EXPECT_EQ(Gems(), 10);
  StepFor(4.4);
  EXPECT_EQ(Gems(), 10);
  StepFor(0.2);
  EXPECT_EQ(Gems(), 35);
  EXPECT_EQ(CustomPrefs::GetInt("LastExchangeScreenPurchase"), 0);

  CustomPrefs::SetInt("LastExchangeScreenPurchase", 25);  // the game was stopped in the middle
  // A second object plays the restarted game. Init has to find the timers of both deals again, and
  // of two LandGems calls just one may pay: 35 + 25 = 60.
  ExchangeLotsData restarted(services_.Get<RemoteConfigService>());
  restarted.Init();
  EXPECT_TRUE(restarted.TimeLeft(lots[0].id) && restarted.TimeLeft(lots[1].id));
  restarted.LandGems();
  restarted.LandGems();
  EXPECT_EQ(Gems(), 60);
}

TEST_F(ExchangeTest, ADealRestsForItsOwnTimeAtMost) {
  Open();
  const auto lot = Data().Lots()[0];
  now_ += std::chrono::hours(24 * 300);
  ASSERT_TRUE(Data().Exchange(lot));
  // The deal was made 300 days ahead, so its end now lies that much too far off. The time left is
  // cut to one refreshTime, exactly, because now_ stands still during the steps.
  now_ -= std::chrono::hours(24 * 300);  // the clock had been ahead
  StepFor(2);
  EXPECT_EQ(Data().TimeLeft(lot.id), std::chrono::seconds(lot.refreshTime));
}

TEST_F(ExchangeTest, ATooDearDealShakesItsPrice) {
  CustomPrefs::SetFloat("coins_count", 1);
  // With the visit already marked, the trade button leads straight to the deals, without
  // introduction or lesson.
  Data().IsExchangeScreenVisited = true;
  Open();
  Press(GUIScreenType::Menu, "side/buttons/trade");
  ASSERT_TRUE(Arrives(GUIScreenType::Exchanger));
  StepFor(2);
  auto& price = *FirstLot().GetNode().Find("card/claim");
  price.Get<Selectable>()->OnClick();
  StepFor(0.1);
  EXPECT_NE(price.Get<UiRect>()->drawOffset.x, 0);
  EXPECT_EQ(Coins(), 1);
}

TEST_F(ExchangeTest, AVideoBringsADealBackButNotAtOnceAgain) {
  Open();
  const auto lot = Data().Lots()[0];
  ASSERT_TRUE(Data().Exchange(lot));
  EXPECT_TRUE(Data().RewardLotIsAvailable(lot.id));
  Data().ResetLotTimer(lot);
  EXPECT_FALSE(Data().TimeLeft(lot.id));
  // This uses up the return by video: until rewardRefreshTime has passed on the calendar, the lot
  // cannot be brought back that way again.
  ASSERT_TRUE(Data().Exchange(lot));
  EXPECT_FALSE(Data().RewardLotIsAvailable(lot.id));
  now_ += std::chrono::seconds(lot.rewardRefreshTime);
  StepFor(2);
  EXPECT_TRUE(Data().RewardLotIsAvailable(lot.id));
}

TEST_F(ExchangeTest, ADoubleTapOnAPriceStartsNoVideo) {
  Open();
  GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Exchanger, "tap");
  ASSERT_TRUE(Arrives(GUIScreenType::Exchanger));
  StepFor(2);
  const auto tap = [](const char* button) {
    FirstLot().GetNode().Find(std::string("card/") + button)->Get<Selectable>()->OnClick();
  };
  // There is no video here, and the player who wants one is told.
  const auto isVideoWanted = [] { return GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::NoVideo); };
  tap("claim");
  // A tap 0.2 seconds after the purchase has to be ignored; a second later the same button works.
  StepFor(0.2);
  tap("open");  // it has come to the same place
  StepFor(1);
  EXPECT_FALSE(isVideoWanted());
  tap("open");
  StepFor(1);
  EXPECT_TRUE(isVideoWanted());
}

TEST_F(ExchangeTest, OpensBeyondItsDistanceAndRefusesDealsThatTakeGems) {
  Open();
  EXPECT_TRUE(Data().ExchangeSystemAvailable());
  StatisticsManager::Instance()->MaxDistance = 4000;
  EXPECT_FALSE(Data().ExchangeSystemAvailable());
  // Negative numbers would turn the trade around. The update is refused, so six lots remain
  // instead of the one it lists.
  services_.Get<RemoteConfigService>().UpdateValues(
      {{"ExchangeLots", R"({"lotsList": [{"isActive": true, "id": 1, "gemsCount": -5, "price": -100}]})"}});
  EXPECT_EQ(Data().Lots().size(), 6u);
}
}  // namespace
