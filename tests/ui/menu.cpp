/*
 * Runs the menu with the real service bindings and manager templates, and checks selling, offers,
 * settings and leaving for a match. Saved preferences are the way in: the fixture and the tests
 * write them, then Open builds the managers and shows the menu, so anything that is to count as
 * saved must be written before Open. After that the tests click controls, raise events and step
 * the world, and read the outcome from coins, labels, popups and events heard. LeavingMenuTest
 * plays the whole game instead, with pointer input, while the timer and widget tests need no menu
 * at all.
 */
#include "app/bindings/services_installer.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/gui/text_links_reactor.h"
#include "economy/bats/bit_provider.h"
#include "economy/bats/bit_service.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "gameplay/game_manager.h"
#include "tests/support/game_controller.h"
#include "tests/support/whole_game.h"
#include "ui/menu/gui_proposal_control.h"
#include "ui/menu/gui_timer.h"
#include "ui/menu/gui_upgrade_control.h"
#include "ui/menu/menu_screen.h"
#include "ui/popups/settings_popup.h"
#include "ui/widgets/rect_scale_fitter.h"
#include "ui/widgets/side_button.h"

namespace {
// The real menu, with its top bar, upgrades and popups.
class MenuTest : public testing::Test {
 protected:
  // The state of a player who is past the tutorials and has five matches behind him. A test can
  // still overwrite it before it calls Open.
  MenuTest() {
    ServicesInstaller::InstallBindings(services_);
    CustomPrefs::SetBool("is_upgrade_tutorial_finished", true);
    CustomPrefs::SetBool("is_hit_tutorial_finished", true);
    CustomPrefs::SetBool("is_history_available", false);
    CustomPrefs::SetInt("matches_count", 5);
    CustomPrefs::SetInt("matches_finished", 5);
  }
  // The order matters: the coins are saved before the managers are built, and the menu is asked
  // for only when the interface managers stand. The 60 steps let the opening play out before a
  // test looks.
  void Open(float coins) {
    CustomPrefs::SetFloat("coins_count", coins);
    for (const char* name : {"record", "economy", "interface"})
      world_.Instantiate(*Asset<Template>(fmt::format("templates/managers/{}.json", name)));
    GameManager::OnGamePreLoad.Raise();
    GUIScreenManager::Instance()->ShowScreen(GUIScreenType::Menu, "test");
    Steps(60);
  }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  static MenuScreen& Menu() { return *GUIScreenManager::Instance()->ScreenByType<MenuScreen>(GUIScreenType::Menu); }
  // Tests pick cells by their place in this list, where the last one sells BeatForce.
  static std::vector<GUIUpgradeControl*> Cells() { return Menu().GetNode().GetAllInChildren<GUIUpgradeControl>(); }
  static void Click(const Node& node, const char* path) {
    // OnClick is called even on a button that is disabled or has nothing to sell, so it is the
    // handler that has to refuse.
    const_cast<Node&>(node).Find(path)->Get<Selectable>()->OnClick();
  }
  // A hidden label reads as empty, so text left over in an inactive node can't pass for something
  // the player sees.
  static std::string TextOf(const GUIUpgradeControl& cell, const char* name) {
    Node* node = cell.GetNode().Find(std::string("cell/window/body/") + name);
    return node->IsActive() ? node->Get<Label>()->Text() : "";
  }

  Services services_;
  World world_{services_};
};

TEST_F(MenuTest, SellsLevelsForCoinsAndNeverOnCredit) {
  Open(0);
  auto& power = *Cells().back();
  const auto record = StatisticsManager::Instance();
  // Read before buying, because the current price moves on with the level.
  const float price = UpgradeManager::Instance()->GetUpgradeInfo(UpgradeType::BeatForce)->CurrentPrice();
  EXPECT_EQ(TextOf(power, "button/bottom"), fmt::format("{} <sprite name=\"coin\">", price));
  std::string told;
  const auto heard =
      UpgradeManager::AnalyticUpgradeSend.Subscribe([&](UpgradeInfo& info, const std::string& how, float paid) {
        told += fmt::format("{} {} {} ", NameOf(info.Type()), how, paid);
      });
  Click(power.GetNode(), "cell/window/body/button");
  EXPECT_EQ(told, "");
  // Enough for one level with 7 coins over. Of the three clicks the first one buys and the others
  // have to be refused, or told would hold more than one entry and the coins would fall below 7.
  record->AddCoins(price + 7, "", "");
  for (int i = 0; i < 3; ++i) Click(power.GetNode(), "cell/window/body/button");
  const auto bought = fmt::format("BeatForce soft {} ", price);
  EXPECT_EQ(told, bought);
  EXPECT_EQ(record->Coins(), 7);
  EXPECT_TRUE(TextOf(power, "name").find("Lv 2") != std::string::npos);

  UpgradeManager::Instance()->IncrementFreeUpgrade(UpgradeType::BeatForce);
  // The free level was given behind the cell's back, so the cell has to be told to read it again.
  power.Refresh();
  EXPECT_EQ(TextOf(power, "button/bottom"), "Free");
  bool isSafe = false;  // the gift is there until the level is
  // Asked from within the event, since after the click the gift is used up either way. If it were
  // taken before the level was raised, a game that ended in between would lose both.
  const auto levelled = UpgradeInfo::OnUpgrade.Subscribe([&](UpgradeInfo& info, const std::string&, float) {
    isSafe = UpgradeManager::Instance()->IsFreeUpgradeAvailable(info.Type());
  });
  Click(power.GetNode(), "cell/window/body/button");
  EXPECT_TRUE(isSafe);
  EXPECT_NE(TextOf(power, "button/bottom"), "Free");
  EXPECT_EQ(told, bought + "BeatForce free 0 ");
  EXPECT_EQ(record->Coins(), 7);
}

TEST_F(MenuTest, AFullUpgradeHasNothingToSell) {
  // The saved level of the upgrade. At 50 the cell has no further level to sell.
  CustomPrefs::SetInt("BeatForce", 50);
  // A million coins, so that a lack of money can't be the reason why nothing is sold.
  Open(1e6f);
  auto& power = *Cells().back();
  UpgradeManager::Instance()->IncrementFreeUpgrade(UpgradeType::BeatForce);  // won earlier
  EXPECT_FALSE(power.IsFreeUpgradeAvailable());
  EXPECT_EQ(TextOf(power, "button/top"), "Best!");
  EXPECT_EQ(TextOf(power, "button/bottom"), "");
  Click(power.GetNode(), "cell/window/body/button");
  EXPECT_EQ(StatisticsManager::Instance()->Coins(), 1e6f);
}

TEST_F(MenuTest, OneCellIsOpenAndThoseBehindItFoldAway) {
  Open(0);
  const auto cells = Cells();
  ASSERT_EQ(cells.size(), 4u);
  // Draws the row as one letter per cell: O is open, f is pushed to the right, and a dot is closed
  // but in its place.
  const auto folds = [&] {
    std::string text;
    for (const auto* cell : cells) {
      // Anything beyond one unit counts as moved, so a tiny remainder of the animation doesn't.
      const bool isFolded = cell->GetNode().Find("cell")->Get<UiRect>()->position.x > 1;
      text += cell->IsVisible() ? 'O' : isFolded ? 'f' : '.';
    }
    return text;
  };
  EXPECT_EQ(folds(), "...O");
  Click(cells[1]->GetNode(), "cell");
  Steps(30);
  // Cell 1 opened, so cells 2 and 3 behind it moved aside while cell 0 stayed. When cell 2 is
  // opened next, cell 1 closes in its place and only cell 3 is still folded: "..Of".
  EXPECT_EQ(folds(), ".Off");
  Click(cells[2]->GetNode(), "cell");
  Steps(30);
  EXPECT_EQ(folds(), "..Of");
}

TEST_F(MenuTest, CountsWhoLeavesWithoutBuying) {
  Open(1e6f);
  Menu().Hide();
  // Time for the menu to go before the count is read.
  Steps(60);
  EXPECT_EQ(StatisticsManager::Instance()->UpgradesSkippedCount, 1);
}

TEST_F(MenuTest, TheMarkOfTheBatsGoesWithTheirWindow) {
  CustomPrefs::SetString("received_bit_types", "[1]");  // who has bats is told that they form a track now
  auto& bats = services_.Get<IUpgradableBitService>();
  services_.Set<IUpgradableBitService, IBitService>(bats);
  // Nothing waits for these two tasks. The provider is started ahead of the service, and the saved
  // types are written before either.
  Detach(services_.Get<IBitProvider>().Initialize());
  Detach(bats.Initialize());
  Open(0);
  const Node& mark = *Menu().GetNode().Find("side/buttons/bats/badge");
  EXPECT_TRUE(mark.IsActive());
  bats.ShowWindow("test");
  Steps(60);
  // One window may be followed by another, so they are closed one at a time, with time to leave in
  // between, until none is open.
  while (const auto popup = GUIPopupManager::Instance()->GetLastOpenPopup()) {
    popup->Hide();
    Steps(60);
  }
  EXPECT_FALSE(mark.IsActive());
}

TEST_F(MenuTest, LandsGemsThatWereStillOnTheirWay) {
  // A purchase noted but not yet added to the gems. The note has to be cleared when it is paid
  // out, or the next start would pay the 150 again.
  CustomPrefs::SetInt("LastExchangeScreenPurchase", 150);
  Open(0);
  EXPECT_EQ(StatisticsManager::Instance()->Gems(), 150);
  EXPECT_EQ(CustomPrefs::GetInt("LastExchangeScreenPurchase"), 0);
}

TEST_F(MenuTest, SettingsOpenFromTheBarAndSwitch) {
  const GameController controller;
  Open(0);
  std::string told;
  const auto heard = GameManager::OnSettingsAction.Subscribe([&](const std::string& action) { told += action + " "; });
  const auto& bar = *GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Universal);
  Click(bar.GetNode(), "common/back/settings");
  Steps(60);
  const auto* settings = GUIPopupManager::Instance()->GetPopupInstance<SettingsPopup>(GUIPopupType::Settings);
  ASSERT_TRUE(settings);
  EXPECT_FALSE(settings->GetNode().Find("panel/rate us")->IsActive());  // never asked yet
  // Twice, to see that the switch goes both ways and reports each change.
  Click(settings->GetNode(), "panel/Sounds row/Sounds toggle");
  Click(settings->GetNode(), "panel/Sounds row/Sounds toggle");
  Click(settings->GetNode(), "panel/Vibration row/Vibration toggle");
  EXPECT_EQ(told, "sounds_off sounds_on vibration_off ");
  EXPECT_FALSE(StatisticsManager::Instance()->IsVibrationAvailable);

  // The size is set before the event is raised, so that a listener who reads it finds the new one.
  Screen::size = {600, 1000};  // upright: all of it stays within reach
  Screen::resized.Raise(Screen::size);
  const auto close = GUIPopupManager::Instance()->GetLastOpenPopup()->GetNode().Find("panel/close");
  // Measured from its parent, so the place of the panel itself on the screen doesn't matter.
  EXPECT_LT(close->WorldPosition().x - close->Parent()->WorldPosition().x, 640);
  Input::key.Raise({Key::Escape, true});
  Steps(30);
  EXPECT_FALSE(GUIPopupManager::Instance()->IsAnyPopupActive());
}

TEST_F(MenuTest, ADeadChestButtonTellsWhenItOpens) {
  Open(0);
  // With the daily gift claimed, the free chest is the offer that the menu has left.
  DailyGiftScreenEvents::OnGiftClaimed.Raise();
  GUIProposalControl::OnFreeChestClicked.Raise();
  EXPECT_NE(CustomPrefs::GetString("roulette_prize"), "") << "lost if the game ends before the wheel";
  Steps(10 * 60);  // the wheel
  // Another popup may or may not follow the wheel, so it is closed only if it is there.
  if (const auto another = GUIPopupManager::Instance()->GetLastOpenPopup()) another->Hide();
  Steps(60);
  GUIScreenManager::Instance()->ShowScreen(GUIScreenType::Menu, "test");
  const auto* cell = Menu().GetNode().GetInChildren<GUIProposalControl>();
  ASSERT_TRUE(cell);
  Node& button = *cell->GetNode().Find("cell/window/body/button");
  EXPECT_FALSE(button.Get<Button>()->IsInteractable());
  EXPECT_TRUE(button.Find("text")->Get<Label>()->Text().starts_with("Opens in"));
}

// Whoever taps twice, or at the gear as the penguin leaves, plays one match.
class LeavingMenuTest : public WholeGame {};
TEST_F(LeavingMenuTest, ADoubleTapStartsOneMatch) {
  // Fixed, because the taps below are given in pixels: x 640 is the middle of this width.
  Screen::size = {1280, 720};
  Open();
  int jumps = 0, starts = 0;
  const auto started = GameManager::OnGameStart.Subscribe([&] { ++starts; });
  // Other changes of state add 0, so jumps counts only the entries into WaitingKick.
  const auto jumped = Level::OnLevelStateChanged.Subscribe(
      [&](LevelState state, Vec2) { jumps += state == LevelState::WaitingKick ? 1 : 0; });
  const auto tap = [&](Vec2 pixel) {
    Input::pointer.Raise({PointerPhase::Down, pixel});
    // The step puts press and release into different frames, as with a real tap.
    world_.Step();
    Input::pointer.Raise({PointerPhase::Up, pixel});
    world_.Step();
  };
  tap({640, 300});
  EXPECT_EQ(jumps, 1);  // at once
  tap({640, 300});
  tap({42, 42});
  // The extra taps get half a second to do harm before the starts are counted.
  StepFor(0.5);
  EXPECT_EQ(starts, 1);
  EXPECT_TRUE(Is(LevelState::WaitingKick));  // nor is the bat swung
  EXPECT_FALSE(GUIPopupManager::Instance()->IsAnyPopupActive());
}
TEST_F(LeavingMenuTest, AStartUnderWayIsNotBegunAgain) {
  Open();
  int starts = 0;
  const auto started = GameManager::OnGameStart.Subscribe([&] { ++starts; });
  GameManager::Instance()->StartGame(false);
  // No step lies between the two calls, so the second one meets a start that is still under way
  // and has to be dropped, though its argument differs.
  GameManager::Instance()->StartGame(true);
  StepFor(0.5);
  EXPECT_EQ(starts, 1);
}

TEST(GUITimerTest, TellsEachWholeSecond) {
  GUITimer timer(3.5f);
  std::string told;
  const auto heard = timer.OnTimerChanged.Subscribe([&](int seconds) { told += std::to_string(seconds); });
  // The time left runs 3.1, 2.7, 2.3, 1.9 and so on, so most updates cross no whole second and
  // stay silent. The ninth passes the end, and the last three may not tell 0 again.
  for (int i = 0; i < 12; ++i) timer.UpdateTimer(0.4f);
  EXPECT_EQ(told, "3210");
}

class WidgetTest : public testing::Test {
 protected:
  Services services_;
  World world_{services_};
};
TEST_F(WidgetTest, FitsIntoItsParentOrCoversIt) {
  Node& parent = world_.Root().AddChild("parent");
  // Twice as wide as high, so fitting and covering differ. For a child of 100 by 100 the ratios
  // are 2 and 1: the smaller one fits it in, the larger one covers the parent.
  parent.Add<UiRect>([](UiRect& rect) { rect.size = {200, 100}; });
  Node& child = parent.AddChild("child");
  child.Add<UiRect>();
  auto& fitter = child.Add<RectScaleFitter>();
  EXPECT_EQ(child.Scale(), Vec2(1, 1));
  fitter.m_FitMode = AspectMode::EnvelopeParent;
  // Adding the fitter scaled the child at once, but a changed mode is picked up in the next step.
  world_.Step();
  EXPECT_EQ(child.Scale(), Vec2(2, 2));
}
TEST_F(WidgetTest, ASideButtonIsMirroredOnce) {
  const Template button("button", R"({"name": "button", "components": [{"type": "UiRect"}, {"type": "Button"},
      {"type": "SideButton", "_flippable": ["arrow"]}], "children": [{"name": "arrow", "components": [{"type": "UiRect"}]}]})");
  auto& side = *world_.Instantiate(button).Get<SideButton>();
  Node& place = world_.Root().AddChild("place");
  side.PlaceInto(place, true);
  // The mirroring has to be set and not multiplied, or the second call would turn the arrow back
  // to 1.
  side.PlaceInto(place, true);
  EXPECT_EQ(side.GetNode().Find("arrow")->Scale(), Vec2(-1, 1));
  EXPECT_EQ(side.GetNode().Parent(), &place);
}
}  // namespace
