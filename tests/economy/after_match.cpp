/*
 * Plays a real flight, or puts its leftovers into the preferences, and follows the earned coins
 * until they are paid. The results screen leads to the popup with the flying coins, and taking
 * them leads to the menu, by way of the wheel if a chest was found. Coins not yet taken are kept
 * as a stored promise, flying_coins, which the next start pays. The last test does the same for
 * the reward of an absence, which has a store of its own.
 */
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/bats/bit_provider.h"
#include "economy/bats/bit_service.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "tests/support/whole_game.h"
#include "ui/offers/proposal_manager.h"

namespace {
// From the results of a real flight back to the menu.
class AfterMatchTest : public WholeGame {
 protected:
  AfterMatchTest() {
    // Reachability is forced to true so that the outcome does not hang on the machine's network.
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    CustomPrefs::SetBool("is_history_available", false);
    Detach(services_.Get<IBitProvider>().Initialize());
    Detach(services_.Get<IPurchasableBitService>().Initialize());
  }
  // Ends with the coins' popup on screen and nothing taken yet, so a test can still note the
  // balance before the payment.
  void PlayToTheCoins() {
    Open();
    Kick();
    ASSERT_TRUE(StepUntil(
        [] {
          // The flight may stop at the offer to revive first; it is turned down whenever it shows,
          // so that the results can follow.
          if (IsShown(GUIScreenType::Revive))
            Click(*GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Revive), "no thanks");
          return IsShown(GUIScreenType::LeaderBoard);
        },
        120));
    const auto& results = *GUIScreenManager::Instance()->ScreenByType(GUIScreenType::LeaderBoard);
    // The screen can be up before its button may be pressed, so the wait is for the button.
    ASSERT_TRUE(StepUntil([&] { return results.GetNode().Find("continue")->Get<Selectable>()->IsInteractable(); }));
    Click(results, "continue");
    ASSERT_TRUE(StepUntil([] { return IsShown(GUIPopupType::MoneyFlying); }));
  }
  // The product loses its fraction: a distance of 120.7 at a multiplier of 1 pays 120. Ask while
  // the level still holds the distance of the flight.
  static int Reward() {
    return static_cast<int>(TheLevel().Distance() * ProposalManager::Instance()->FlyingMoneyMultiplier());
  }
  static GUIPopup& Popup(GUIPopupType type) { return *GUIPopupManager::Instance()->GetPopupInstance<GUIPopup>(type); }
  // A popup that does not exist yet counts as not shown, so this can be polled at any time. Popup,
  // in contrast, dereferences what it finds and needs an existing one.
  static bool IsShown(GUIPopupType type) {
    const auto* popup = GUIPopupManager::Instance()->GetPopupInstance<GUIPopup>(type);
    return popup && popup->IsShown();
  }
  static bool IsShown(GUIScreenType type) {
    const auto* screen = GUIScreenManager::Instance()->ScreenByType(type);
    return screen && screen->IsShown();
  }
  static void Click(const GUIControl& control, const std::string& path) {
    control.GetNode().Find(path)->Get<Selectable>()->OnClick();
  }
  static bool IsBackInMenu() { return IsShown(GUIScreenType::Menu) && TheLevel().IsGameStartAvailable(); }
};

TEST_F(AfterMatchTest, PaysTheFlightOnceAndLeadsBackToTheMenu) {
  PlayToTheCoins();
  const auto record = StatisticsManager::Instance();
  const float coins = record->Coins();
  const int reward = Reward();
  EXPECT_GT(reward, 0);
  auto& popup = Popup(GUIPopupType::MoneyFlying);
  // No step passes between the clicks, so all three reach the same popup. Only the first may pay;
  // a later one would raise the balance above a single reward.
  for (const char* button : {"panel/take", "panel/take", "panel/double"}) Click(popup, button);
  EXPECT_EQ(record->Coins(), coins + static_cast<float>(reward));
  EXPECT_TRUE(StepUntil(IsBackInMenu));
}

// Whenever the program is killed, the file holds the coins or the promise of them, never both.
TEST_F(AfterMatchTest, TheCoinsOfAFlightOutliveTheGame) {
  // Reads the file anew instead of the values in memory, as a restart would. Without a promise the
  // default is -1, which max turns into 0: 500 coins count as 500, not 499.
  const auto worthOfFile = [] {
    const Preferences file(Files::DataFolder() / "preferences.json");
    return file.GetFloat("coins_count") + static_cast<float>(std::max(0, file.GetInt("flying_coins", -1)));
  };
  // Saving inside the coin event writes the file in the midst of the payment. If the promise were
  // still stored at that point, the file would count the reward twice.
  const auto writesAtOnce = StatisticsManager::OnCoinsChanged.Subscribe([](float, bool) { CustomPrefs::Save(); });
  Open();
  Kick();
  const auto record = StatisticsManager::Instance();
  // Stays 0 until the flight finishes, which also tells the loop below when to start comparing.
  float worth = 0;
  const auto finished = Level::OnLevelStateChanged.Subscribe([&](LevelState state, Vec2) {
    if (state == LevelState::Finish) worth = record->Coins() + static_cast<float>(Reward());
  });
  ASSERT_TRUE(StepUntil(
      [&] {
        for (const auto type : {GUIScreenType::Revive, GUIScreenType::LeaderBoard})
          if (IsShown(type))
            Click(*GUIScreenManager::Instance()->ScreenByType(type),
                  type == GUIScreenType::Revive ? "no thanks" : "continue");
        if (IsShown(GUIPopupType::MoneyFlying)) Click(Popup(GUIPopupType::MoneyFlying), "panel/take");
        if (worth > 0 && worthOfFile() != worth) ADD_FAILURE() << worthOfFile() << " instead of " << worth;
        // A failure ends the wait at once; otherwise the same mismatch would be reported again on
        // the steps that follow.
        return testing::Test::HasFailure() || (worth > 0 && IsBackInMenu());
      },
      120));
  EXPECT_EQ(record->Coins(), worth);
}

TEST_F(AfterMatchTest, TheNextStartPaysWhatAFlightHasEarned) {
  CustomPrefs::SetInt("flying_coins", 350);
  Open();
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 350);
  // Loading the next game and then suspending it must not pay the promise a second time.
  GameManager::OnGamePreLoad.Raise();
  GameManager::OnGameSuspend.Raise(true, false, {});
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 350);
}

// The lesson on upgrades needs 800 coins, also when the game ended before the player had taken them.
TEST_F(AfterMatchTest, TheNextStartPaysWhatTheLessonNeeds) {
  CustomPrefs::SetBool("is_upgrade_tutorial_finished", false);
  CustomPrefs::SetFloat("coins_count", 100);
  // 100 + 300 are 400, so the start has to add another 400: it fills the balance up to 800 and
  // does not give 800 on top.
  CustomPrefs::SetInt("flying_coins", 300);
  Open();
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 800);
}

TEST_F(AfterMatchTest, AChestFromTheRoadLeadsOverTheWheel) {
  PlayToTheCoins();
  const auto record = StatisticsManager::Instance();
  // Stands in for a chest picked up in flight, and is set before the click that leaves the popup.
  record->IsGameChestGot = true;
  const float coins = record->Coins();
  const int reward = Reward();
  Click(Popup(GUIPopupType::MoneyFlying), "panel/double");  // a new player needs no video
  EXPECT_EQ(record->Coins(), coins + 2 * static_cast<float>(reward));
  ASSERT_TRUE(StepUntil([] { return IsShown(GUIPopupType::GameChest); }));
  Click(Popup(GUIPopupType::GameChest), "panel/button");
  EXPECT_NE(CustomPrefs::GetString("roulette_prize"), "") << "lost if the game ends before the wheel";
  EXPECT_TRUE(StepUntil([] { return IsShown(GUIScreenType::Roulette); }));
  EXPECT_TRUE(StepUntil(IsBackInMenu));
  EXPECT_FALSE(record->IsGameChestGot);
  EXPECT_EQ(CustomPrefs::GetString("roulette_prize"), "") << "the next start would pay it again";
}

// The absence counts from half an hour on; what was not taken comes on top.
TEST_F(AfterMatchTest, CoinsOfAnAbsenceGrowWithItAndAreKeptUntilTaken) {
  Open();
  const auto proposals = ProposalManager::Instance();
  const auto rewardAfter = [&](double hours) {
    // The first argument is false for coming back and true for going away; the span is the time
    // spent away.
    GameManager::OnGameSuspend.Raise(false, false, SpanOf(hours * 3600));
    return proposals->OfflineReward();
  };
  EXPECT_EQ(rewardAfter(0.1), 100);
  const float full = rewardAfter(20);
  // This fits a straight line from 0.5 to 8 hours: (4.25 - 0.5) / 7.5 is one half. The tolerance
  // of 1 leaves room for rounding.
  EXPECT_NEAR(rewardAfter(4.25), full / 2, 1);
  proposals->SkippedMoneyForOfflineReward = 150;
  EXPECT_NEAR(rewardAfter(4.25), full / 2 + 150, 1);
  // The 150 still count, but full is the ceiling: 20 hours give full, not full + 150.
  EXPECT_EQ(rewardAfter(20), full);

  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::MoneyOffline, "test");
  ASSERT_TRUE(StepUntil([] { return IsShown(GUIPopupType::MoneyOffline); }));
  // Suspending twice with the popup open must store the reward, not add it up, so the store holds
  // full once.
  for (int i = 0; i < 2; ++i) GameManager::OnGameSuspend.Raise(true, false, {});
  EXPECT_EQ(proposals->SkippedMoneyForOfflineReward, static_cast<int>(full));
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 0);

  GameManager::OnGameSuspend.Raise(false, false, {});
  StepFor(1);
  ASSERT_TRUE(IsShown(GUIPopupType::MoneyOffline)) << "it waits while the window is minimised";
  // The handler runs in the middle of the payment and so checks its order: the store for the
  // absence has to be empty before the change of coins is announced.
  const auto paid = StatisticsManager::OnCoinsChanged.Subscribe([&](float, bool) {
    EXPECT_EQ(proposals->SkippedMoneyForOfflineReward, 0) << "it could be paid twice";
    EXPECT_EQ(proposals->SkippedMoneyForSoftCurrencyChangeEvent, 150) << "what an earlier start had left";
  });
  Click(Popup(GUIPopupType::MoneyOffline), "panel/take");
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), std::trunc(full));
}
}  // namespace
