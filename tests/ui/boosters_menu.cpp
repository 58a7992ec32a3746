/*
 * Plays the whole game with the boosters menu open and checks how the menu holds the level, sells
 * and arms boosters, teaches them and leaves room for its exit. The fixture stores matches and
 * coins before a test opens the game, then drives the menu by clicking buttons found by name or by
 * booster type. Results are read from the inventory, the statistics and the level. Time passes
 * only through the stepping calls, so each click is followed by enough seconds for its effect to
 * show.
 */
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/whole_game.h"
#include "ui/boosters/boosters_menu_screen.h"

namespace {
using enum BoosterType;

class BoostersMenuTest : public WholeGame {
 protected:
  BoostersMenuTest() {
    CustomPrefs::SetInt("matches_finished", 9);
    CustomPrefs::SetFloat("coins_count", 500);
  }
  // Half a second passes before the call returns, so the tests meet a menu that has had time to
  // open.
  void OpenMenu() {
    GUIScreenManager::Instance()->ShowScreen(GUIScreenType::BoostersMenu, "test");
    StepFor(0.5);
  }
  // Gives null once the menu has closed, which the tests use as proof of that. Press and Act need
  // it open.
  static BoostersMenuScreen* Screen() {
    return GUIScreenManager::Instance()->ScreenByType<BoostersMenuScreen>(GUIScreenType::BoostersMenu);
  }
  static void Press(const char* name) {
    // Clicks the first button of that name and stops. A missing one fails the test but does not
    // end it.
    for (auto* button : Screen()->GetNode().GetAllInChildren<Button>())
      if (button->GetNode().name == name) return button->OnClick();
    ADD_FAILURE() << "there is no button " << name;
  }
  // Does nothing when the panel is missing or its button is disabled, so a test has to check the
  // state afterwards.
  static void Act(BoosterType type) {
    for (const auto& panel : Screen()->Menu()->Panels())
      if (panel->Type() == type && panel->ActionButton().IsEnabled()) panel->ActionButton().OnClick();
  }
  static BoosterState StateOf(BoosterType type) { return BoostersInventory::Instance()->GetBoosterState(type); }
};

TEST_F(BoostersMenuTest, TheFlightHoldsUntilTheCountdownHasEnded) {
  Open();
  BoostersInventory::Instance()->AddBooster(Magnet);
  Kick();
  StepFor(0.5);
  OpenMenu();
  const float distance = TheLevel().Distance();
  // A suspended game must not bring up a popup while the menu is already holding the flight.
  GameManager::OnGameSuspend.Raise(true, false, {});
  StepFor(5);
  EXPECT_FALSE(GUIPopupManager::Instance()->IsAnyPopupActive());
  Act(Magnet);
  Act(Magnet);  // in flight it stays on
  EXPECT_EQ(StateOf(Magnet), BoosterState::Active);
  Press("continue");
  // The distance must still be exactly the same after 2.8 s and greater after 3.8 s, so the
  // countdown ends in between.
  StepFor(2.8);
  EXPECT_EQ(TheLevel().Distance(), distance);
  StepFor(1);
  EXPECT_GT(TheLevel().Distance(), distance);
  EXPECT_FALSE(Screen());
}

TEST_F(BoostersMenuTest, NeverCoversTheWayOut) {
  Open();
  const auto placeOf = [](const Node& node) {
    // Turns the local rectangle into bounds in world space, so that nodes with different parents
    // can be compared.
    return BoundsOf(Affine::Of(node.WorldPose()), node.Get<UiRect>()->Local());
  };
  for (const char* side : {"Right", "Left"})
    for (const Vec2 window : {Vec2{1280, 720}, Vec2{1000, 1000}, Vec2{1200, 1000}, Vec2{720, 1280}}) {
      ::Screen::size = window;
      // Set before the menu opens, so each round gets a menu on the wanted side. The doubled
      // braces are how fmt writes single ones.
      services_.Get<RemoteConfigService>().UpdateValues(
          {{"BoostersMenuConfig", fmt::format(R"({{"type": "Extended", "side": "{}"}})", side)}});
      OpenMenu();
      const Rect panel = placeOf(*Screen()->Menu()->GetNode().Find("panel"));
      const Rect way = placeOf(*Screen()->GetNode().Find("way out/continue"));
      // The panel may stand clear to the left or right of the button, or wholly at greater y.
      // Being apart the other way round in y does not pass.
      EXPECT_TRUE(panel.max.x < way.min.x || way.max.x < panel.min.x || way.max.y < panel.min.y)
          << side << " in " << window.x << " x " << window.y;
      Press("continue");
      // Lets the menu close before the next window size is tried.
      StepFor(1);
    }
}

TEST_F(BoostersMenuTest, ThePenguinWaitsAlsoOnHisWayToTheBat) {
  Open();
  JumpUp();
  OpenMenu();
  StepFor(10);
  EXPECT_TRUE(Is(LevelState::WaitingKick));
  // Removed without pressing continue: the wait has to end with the screen, however it goes.
  Screen()->GetNode().Destroy();  // by whatever
  StepFor(5);
  EXPECT_FALSE(Is(LevelState::WaitingKick));
}

TEST_F(BoostersMenuTest, SellsArmsAndTakesOffBeforeTheFlight) {
  // Neither value appears in the other configurations here, and the menu still has to open and
  // sell.
  services_.Get<RemoteConfigService>().UpdateValues({{"BoostersMenuConfig", R"({"type": 15, "side": "Up"})"}});
  Open();
  // Added, armed and lost again, so the shield is known but none is left to arm.
  BoostersInventory::Instance()->AddBooster(Shield);
  BoostersInventory::Instance()->ActivateBooster(Shield);
  BoostersInventory::Instance()->LoseActiveBoosters();
  OpenMenu();
  // The same button does three things in turn: it buys, arms and takes off. Only the first costs
  // anything, so 500 coins become 100.
  for (const auto state : {BoosterState::Available, BoosterState::Active, BoosterState::Available}) {
    Act(Shield);
    EXPECT_EQ(StateOf(Shield), state);
  }
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 100);
  Press("continue");
  StepFor(1);
  EXPECT_FALSE(Screen());
}

TEST_F(BoostersMenuTest, TeachesWhatIsNew) {
  Open();
  BoostersInventory::Instance()->TrackBoosterUnlockProgress(Shield, 5);
  BoostersInventory::Instance()->TrackBoosterUnlockProgress(Spring, 20);
  OpenMenu();
  StepFor(1);
  for (const auto type : {Shield, Spring}) {
    EXPECT_EQ(StateOf(type), BoosterState::Free);
    StepFor(1.2);
    // The first click takes the free booster, the second arms it.
    Act(type);
    Act(type);
    EXPECT_EQ(StateOf(type), BoosterState::Active);
    Press("cover");  // too early
    StepFor(3.2);
    const Node& lesson = *Screen()->GetNode().Find("lesson");
    // Input::Point wants a position on the screen, so the world position goes through the view of
    // the canvas. Down and Up together make a tap that takes the way of real input, unlike Press,
    // which calls OnClick itself.
    const Vec2 picture = lesson.Get<Canvas>()->View() * lesson.WorldPosition();
    for (const auto phase : {PointerPhase::Down, PointerPhase::Up}) Input::Point({phase, picture});
  }
  EXPECT_FALSE(Screen()->GetNode().Find("cover")->IsActive());
}

TEST_F(BoostersMenuTest, TheCompactOneSellsInAPopup) {
  services_.Get<RemoteConfigService>().UpdateValues({{"BoostersMenuConfig", R"({"type": "Compact", "side": "Left"})"}});
  Open();
  BoostersInventory::Instance()->TrackBoosterUnlockProgress(Shield, 5);
  OpenMenu();
  // The panel only opens a popup, and the purchase is made by the button in there. A failed ASSERT
  // leaves this lambda, not the test.
  const auto buy = [&] {
    Act(Shield);
    StepFor(1);
    const auto popup = GUIPopupManager::Instance()->GetLastOpenPopup();
    ASSERT_TRUE(popup);
    popup->GetNode().Find("panel/button")->Get<Button>()->OnClick();
    StepFor(1);
  };
  buy();  // the first one is free
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 500);
  EXPECT_EQ(StateOf(Shield), BoosterState::Available);
  // Arms the booster so that it can be lost, which leaves none. The next purchase then costs 400.
  Act(Shield);
  BoostersInventory::Instance()->LoseActiveBoosters();
  buy();
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 100);
  EXPECT_FALSE(GUIPopupManager::Instance()->IsAnyPopupActive());
  Act(Magnet);  // locked: a hint
  StepFor(0.5);
  // Index 1 has to be the magnet's panel, so this line depends on the order of the panels.
  EXPECT_TRUE(Screen()->Menu()->Panels()[1]->ActionButton().GetNode().Find("hint")->IsActive());
}
}  // namespace
