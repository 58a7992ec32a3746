#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/bats/bit_provider.h"
#include "economy/bats/bit_service.h"
#include "economy/record/statistics_manager.h"
#include "tests/support/whole_game.h"
#include "ui/offers/proposal_manager.h"

namespace {
// From the results of a real flight back to the menu.
class AfterMatchTest : public WholeGame {
 protected:
  AfterMatchTest() {
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    CustomPrefs::SetBool("is_history_available", false);
    Detach(services_.Get<IBitProvider>().Initialize());
    Detach(services_.Get<IPurchasableBitService>().Initialize());
  }
  void PlayToTheCoins() {
    Open();
    Kick();
    ASSERT_TRUE(StepUntil(
        [] {
          if (IsShown(GUIScreenType::Revive))
            Click(*GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Revive), "no thanks");
          return IsShown(GUIScreenType::LeaderBoard);
        },
        120));
    const auto& results = *GUIScreenManager::Instance()->ScreenByType(GUIScreenType::LeaderBoard);
    ASSERT_TRUE(StepUntil([&] { return results.GetNode().Find("continue")->Get<Selectable>()->IsInteractable(); }));
    Click(results, "continue");
    ASSERT_TRUE(StepUntil([] { return IsShown(GUIPopupType::MoneyFlying); }));
  }
  static int Reward() {
    return static_cast<int>(TheLevel().Distance() * ProposalManager::Instance()->FlyingMoneyMultiplier());
  }
  static GUIPopup& Popup(GUIPopupType type) { return *GUIPopupManager::Instance()->GetPopupInstance<GUIPopup>(type); }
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
  for (const char* button : {"panel/take", "panel/take", "panel/double"}) Click(popup, button);
  EXPECT_EQ(record->Coins(), coins + static_cast<float>(reward));
  EXPECT_TRUE(StepUntil(IsBackInMenu));
}

TEST_F(AfterMatchTest, AChestFromTheRoadLeadsOverTheWheel) {
  PlayToTheCoins();
  const auto record = StatisticsManager::Instance();
  record->IsGameChestGot = true;
  const float coins = record->Coins();
  const int reward = Reward();
  Click(Popup(GUIPopupType::MoneyFlying), "panel/double");  // a new player needs no video
  EXPECT_EQ(record->Coins(), coins + 2 * static_cast<float>(reward));
  ASSERT_TRUE(StepUntil([] { return IsShown(GUIPopupType::GameChest); }));
  Click(Popup(GUIPopupType::GameChest), "panel/button");
  EXPECT_TRUE(StepUntil([] { return IsShown(GUIScreenType::Roulette); }));
  EXPECT_TRUE(StepUntil(IsBackInMenu));
  EXPECT_FALSE(record->IsGameChestGot);
}

// The absence counts from half an hour on; what was not taken comes on top.
TEST_F(AfterMatchTest, CoinsOfAnAbsenceGrowWithItAndAreKeptUntilTaken) {
  Open();
  const auto proposals = ProposalManager::Instance();
  const auto rewardAfter = [&](double hours) {
    GameManager::OnGameSuspend.Raise(false, false, SpanOf(hours * 3600));
    return proposals->OfflineReward();
  };
  EXPECT_EQ(rewardAfter(0.1), 100);
  const float full = rewardAfter(20);
  EXPECT_NEAR(rewardAfter(4.25), full / 2, 1);
  proposals->SkippedMoneyForOfflineReward = 150;
  EXPECT_NEAR(rewardAfter(4.25), full / 2 + 150, 1);
  EXPECT_EQ(rewardAfter(20), full);

  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::MoneyOffline, "test");
  ASSERT_TRUE(StepUntil([] { return IsShown(GUIPopupType::MoneyOffline); }));
  GameManager::OnGameSuspend.Raise(true, false, {});
  EXPECT_EQ(proposals->SkippedMoneyForOfflineReward, static_cast<int>(full));
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 0);
}
}  // namespace
