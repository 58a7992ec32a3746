#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "app/game/game_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"
#include "engine/time/workers.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/beating_character.h"
#include "gameplay/level/levels_manager.h"
#include "tests/support/own_data.h"
#include "ui/offers/proposal_manager.h"
#include "ui/popups/gui_popup_manager.h"
#include "ui/screens/game_screen.h"
#include "ui/screens/gui_screen_manager.h"

namespace {
// A whole match, from the menu to its results.
class AfterMatchTest : public testing::Test {
 protected:
  AfterMatchTest() {
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    for (const char* tutorial : {"is_hit_tutorial_finished", "is_duvivu_bison_ability_tutorial_finished",
                                 "is_amazing_hit_tutorial_finished", "is_upgrade_tutorial_finished"})
      CustomPrefs::SetBool(tutorial, true);
    CustomPrefs::SetBool("is_history_available", false);
    MainInstaller::InstallBindings(services_);
    ServicesInstaller::InstallBindings(services_);
    world_.LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
    StepUntil("menu", [] { return IsShown(GUIScreenType::Menu) && GetLevel(); });
  }

  void PlayMatch() {
    GameManager::Instance()->StartGame(false);
    Level& level = *GetLevel();
    StepUntil("jump", [&] { return level.CurrentLevelState() == LevelState::WaitingKick; });
    const auto* penguin = level.CurrentFlyingCharacter();
    StepUntil("kick", [&] {
      constexpr float kBestHeight = 330;
      const float y =
          penguin->CalculateYPositionInMomentOfFallingDown(BeatingCharacter::DELAY_BEFORE_BEAT_ANIMATION_EVENT);
      return y < kBestHeight && penguin->GetNode().WorldPosition().y > y;
    });
    GameScreen::OnMainButtonClicked.Raise();
    GameScreen::OnMainButtonReleased.Raise();
    StepUntil("results", [&] {
      if (const auto* revive = GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Revive);
          revive && revive->IsShown())
        Click(*revive, "no thanks");
      return IsShown(GUIScreenType::LeaderBoard);
    });
    const auto& results = *GUIScreenManager::Instance()->ScreenByType(GUIScreenType::LeaderBoard);
    StepUntil("board", [&] { return results.GetNode().Find("continue")->Get<Button>()->IsInteractable(); });
    Click(results, "continue");
  }
  GUIPopup& WaitFor(GUIPopupType type) {
    StepUntil(NameOf(type), [=] {
      const auto* popup = GUIPopupManager::Instance()->GetPopupInstance<GUIPopup>(type);
      return popup && popup->IsShown();
    });
    return *GUIPopupManager::Instance()->GetPopupInstance<GUIPopup>(type);
  }
  static void Click(const GUIControl& control, const std::string& path) {
    control.GetNode().Find(path)->Get<Selectable>()->OnClick();
  }
  static Ref<Level> GetLevel() {
    const auto levels = LevelsManager::InstanceIfExist();
    return levels ? levels->CurrentLevel() : Ref<Level>();
  }
  static bool IsShown(GUIScreenType type) {
    const auto screens = GUIScreenManager::InstanceIfExist();
    const auto* screen = screens ? screens->ScreenByType(type) : nullptr;
    return screen && screen->IsShown();
  }
  template <class F>
  void StepUntil(const std::string& what, F condition) {
    for (int steps = 0; !condition(); ++steps) {
      if (steps > 60 * 60) throw std::runtime_error("still waiting for the " + what);
      Workers::WaitAll();
      world_.Step();
    }
  }

  OwnData data_;
  Services services_;
  World world_{services_};
};

TEST_F(AfterMatchTest, PaysTheFlightOnceAndLeadsBackToTheMenu) {
  PlayMatch();
  const auto record = StatisticsManager::Instance();
  auto& popup = WaitFor(GUIPopupType::MoneyFlying);
  const float coins = record->Coins();
  const int reward = static_cast<int>(GetLevel()->Distance() * ProposalManager::Instance()->FlyingMoneyMultiplier());
  EXPECT_GT(reward, 0);
  Click(popup, "panel/take");
  Click(popup, "panel/take");
  Click(popup, "panel/double");
  EXPECT_EQ(record->Coins(), coins + static_cast<float>(reward));
  StepUntil("menu", [] { return IsShown(GUIScreenType::Menu) && GetLevel()->IsGameStartAvailable(); });
}

TEST_F(AfterMatchTest, AChestFromTheRoadLeadsOverTheWheel) {
  PlayMatch();
  auto& coins = WaitFor(GUIPopupType::MoneyFlying);
  StatisticsManager::Instance()->IsGameChestGot = true;
  const float before = StatisticsManager::Instance()->Coins();
  const int reward = static_cast<int>(GetLevel()->Distance() * ProposalManager::Instance()->FlyingMoneyMultiplier());
  Click(coins, "panel/double");  // a new player needs no video
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), before + 2 * static_cast<float>(reward));
  Click(WaitFor(GUIPopupType::GameChest), "panel/button");
  StepUntil("wheel", [] { return IsShown(GUIScreenType::Roulette); });
  StepUntil("menu", [] { return IsShown(GUIScreenType::Menu) && GetLevel()->IsGameStartAvailable(); });
  EXPECT_FALSE(StatisticsManager::Instance()->IsGameChestGot);
}
}  // namespace
