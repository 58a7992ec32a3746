/*
 * Plays the complete game through its own screens, from the first start to a second one that must
 * find the saved state again. Person owns the services and the world; PlayUntil steps them and
 * lets Act answer whatever is on the screen, until a condition holds or the time is up. The tests
 * choose what happens in between, such as upgrades, boosters and the start of later matches.
 * Clock, network, random seed and stored values are global and are set before a Person is created.
 * Two Persons follow one another and do not overlap, since the game's managers are shared
 * singletons.
 */
#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/platform/store_page.h"
#include "core/prefs/custom_prefs.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/math/random.h"
#include "engine/platform/preferences.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/tutorial_manager.h"
#include "ui/boosters/boosters_menu_screen.h"
#include "ui/menu/gui_upgrade_control.h"
#include "ui/screens/game_screen.h"

namespace {
// Somebody who starts the program, taps what is offered, and ends it.
class Person {
 public:
  // The bindings must be in place before the scene is loaded, because its components may ask for
  // services.
  Person() {
    MainInstaller::InstallBindings(services_);
    ServicesInstaller::InstallBindings(services_);
    world_.LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
  }
  // Writes the preferences out, which is how the next Person finds coins, levels and boosters. It
  // runs before the world and the services are destroyed.
  ~Person() { Preferences::Main().Flush(); }

  // A second counts as 60 steps, so 600 seconds are at most 36,000 steps. Act has its turn on
  // every tenth step, six times a second, once both managers exist. The condition is asked again
  // at the end, so it should have no side effects; one that is always false simply lets the game
  // run for that time.
  bool PlayUntil(const std::function<bool()>& condition, int seconds) {
    for (int i = 0; i < seconds * 60 && !condition(); ++i) {
      world_.Step();
      if (i % 10 == 0 && LevelsManager::HasFoundInstance() && GUIScreenManager::HasFoundInstance()) Act();
    }
    return condition();
  }
  static bool IsShown(GUIScreenType type) {
    const auto screens = GUIScreenManager::InstanceIfExist();
    const auto* screen = screens ? screens->ScreenByType(type) : nullptr;
    return screen && screen->IsShown();
  }
  // A button that has the name but cannot be used is passed over, and the search goes on. False
  // means that nothing was clicked.
  static bool Press(const Node& below, std::string_view name) {
    for (auto* button : below.GetAllInChildren<Selectable>())
      if (button->GetNode().name == name && button->IsInteractable()) {
        button->OnClick();
        return true;
      }
    return false;
  }

 private:
  // Handles one layer at a time, from the top: an open popup keeps everything below it from being
  // tapped, even while it is still appearing or has no button that is known here.
  static void Act() {
    if (const auto popup = GUIPopupManager::Instance()->GetLastOpenPopup()) {
      if (!popup->IsShown()) return;
      if (popup->popupType == GUIPopupType::GameChest) {  // its video never comes without a network
        Press(popup->GetNode(), "close");
        return;
      }
      // The order is a preference: a reward is taken before the popup is merely continued or
      // closed.
      for (const char* answer : {"take", "continue", "button", "close"})
        if (Press(popup->GetNode(), answer)) return;
      return;
    }
    for (const auto& [screen, button] :
         {std::pair{GUIScreenType::Revive, "no thanks"}, std::pair{GUIScreenType::LeaderBoard, "continue"}})
      if (IsShown(screen)) {
        Press(GUIScreenManager::Instance()->ScreenByType(screen)->GetNode(), button);
        return;
      }
    if (IsShown(GUIScreenType::Game)) Tap();
    // Starts matches just until the upgrade lesson begins. After that the menu is left alone, so
    // the tests decide about further matches, and coins can be compared while waiting there.
    if (IsShown(GUIScreenType::Menu) && !TutorialManager::Instance()->IsUpgradeTutorialFinished() &&
        !TutorialManager::Instance()->IsUpgradeTutorialActive())
      GameManager::Instance()->StartGame(false);
  }
  static void Tap() {
    const auto level = LevelsManager::Instance()->CurrentLevel();
    const auto tutorials = TutorialManager::Instance();
    const auto state = level->CurrentLevelState();
    // Both heights must be low enough: a y of 440 with a calculated 390 is a tap, but 460 with 390
    // is still too early. The state is asked first, so the character is not touched in other
    // states.
    const bool isFalling = state == LevelState::WaitingKick &&
                           level->CurrentFlyingCharacter()->CalculateYPositionInMomentOfFallingDown(0.1f) < 400 &&
                           level->CurrentFlyingCharacterPosition().y < 450;
    if (state == LevelState::WaitingJump || isFalling || tutorials->IsAbilityTutorialFreezeActive())
      GameScreen::OnMainButtonClicked.Raise();
  }

  // world_ is built from services_, hence this order.
  Services services_;
  World world_{services_};
};

bool IsInMenu() { return Person::IsShown(GUIScreenType::Menu); }
float Coins() { return StatisticsManager::Instance()->Coins(); }
int PowerLevel() { return UpgradeManager::Instance()->GetUpgradeInfo(UpgradeType::BeatForce)->Level(); }
// Takes the last upgrade cell of the menu, which has to be the one for BeatForce, as the test
// compares its effect with PowerLevel. It is null while there are no cells, but the manager and
// the menu must already exist.
GUIUpgradeControl* PowerCell() {
  const auto* menu = GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Menu);
  const auto cells = menu->GetNode().GetAllInChildren<GUIUpgradeControl>();
  return cells.empty() ? nullptr : cells.back();
}
}  // namespace

TEST(WholeLoop, PlaysEarnsUpgradesAndFindsEverythingAgain) {
  Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
  NetworkReachabilityHandler::Instance().isReachable = [] { return false; };
  // A fixed seed makes the throws repeatable.
  Random::Seed(3);
  float coins = 0;
  {
    // The inner block ends this Person, and so saves and tears down the game, before the later one
    // starts.
    Person person;
    ASSERT_TRUE(
        person.PlayUntil([] { return IsInMenu() && TutorialManager::Instance()->IsUpgradeTutorialActive(); }, 600))
        << "the first throws lead to the first upgrade";
    EXPECT_GE(Coins(), 800);
    ASSERT_TRUE(person.PlayUntil([] { return PowerCell() && PowerCell()->GetNode().IsActiveInTree(); }, 10));
    // Lets the menu run for two more seconds before the cell is pressed. No match starts
    // meanwhile, because the upgrade lesson is active.
    person.PlayUntil([] { return false; }, 2);
    ASSERT_TRUE(Person::Press(PowerCell()->GetNode(), "button"));
    EXPECT_EQ(PowerLevel(), 2);
    GameManager::Instance()->StartGame(false);
    // The menu has to be left first; otherwise the next wait would be satisfied at once, before
    // the match was played.
    ASSERT_TRUE(person.PlayUntil([] { return !IsInMenu(); }, 10));
    ASSERT_TRUE(person.PlayUntil(IsInMenu, 300));
    coins = Coins();
    EXPECT_GT(coins, 0);
  }
  Person later;
  ASSERT_TRUE(later.PlayUntil(IsInMenu, 60));
  // The later Person starts with nothing but the preferences, so equal coins and the level of 2
  // show that both were saved.
  EXPECT_EQ(Coins(), coins);
  EXPECT_EQ(PowerLevel(), 2);
}

namespace {
// A player with some matches behind him, without a network.
void StartAsKnown() {
  Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
  NetworkReachabilityHandler::Instance().isReachable = [] { return false; };
  Random::Seed(3);
  for (const char* tutorial : {"is_hit_tutorial_finished", "is_duvivu_bison_ability_tutorial_finished",
                               "is_amazing_hit_tutorial_finished", "is_upgrade_tutorial_finished"})
    CustomPrefs::SetBool(tutorial, true);
  CustomPrefs::SetInt("matches_count", 3);
  CustomPrefs::SetInt("matches_finished", 3);
}
BoosterState SpringState() { return BoostersInventory::Instance()->GetBoosterState(BoosterType::Spring); }
// A failed ASSERT leaves just this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop
// as well.
void PlayMatch(Person& person) {
  GameManager::Instance()->StartGame(true);
  ASSERT_TRUE(person.PlayUntil([] { return !IsInMenu(); }, 10));
  ASSERT_TRUE(person.PlayUntil(IsInMenu, 300));
}
// What its panel offers: take, buy or arm.
void ActOnSpring(Person& person) {
  // The same button does the next step for each state of the booster, so repeated calls move it
  // along. The four seconds afterwards let the action take effect.
  const auto* screen = GUIScreenManager::Instance()->ScreenByType<BoostersMenuScreen>(GUIScreenType::BoostersMenu);
  for (const auto& panel : screen->Menu()->Panels())
    if (panel->Type() == BoosterType::Spring) panel->ActionButton().OnClick();
  person.PlayUntil([] { return false; }, 4);
}
void OpenBoosters(Person& person) {
  const auto* bar = GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Universal);
  // While this waits, Act closes the popups; the bar is pressed when none is left.
  ASSERT_TRUE(person.PlayUntil([] { return !GUIPopupManager::Instance()->IsAnyPopupActive(); }, 10));  // a found chest
  ASSERT_TRUE(Person::Press(bar->GetNode(), "boosters"));
  ASSERT_TRUE(person.PlayUntil([] { return Person::IsShown(GUIScreenType::BoostersMenu); }, 5));
}
}  // namespace

TEST(WholeLoop, AFlightThatEndedWellAsksForARatingOnce) {
  StartAsKnown();
  StorePage::Instance().storePageLink = "https://example.com/store";
  // Replaces the 3 that StartAsKnown has stored.
  CustomPrefs::SetInt("matches_finished", 5);
  std::string asked;
  // Collects just the popups that the end of a level brings, in the order in which they appear.
  // After three matches each of the two names may be there once.
  const auto shown = GUIPopup::PopupShowed.Subscribe([&](GUIPopupType type, const std::string& reason, auto&) {
    if (reason == "finish_level") asked += NameOf(type) + " ";
  });
  // Sets the same kind of ending at every finish, so the result does not depend on how the flight
  // really went.
  const auto ended = LevelEvents::OnLevelStateChanged.Subscribe([](LevelState state, Vec2) {
    if (state == LevelState::Finish)
      StatisticsManager::Instance()->LastFlyingCharacterDeathType = static_cast<int>(FlyingCharacterDeathType::Slide);
  });
  Person person;
  ASSERT_TRUE(person.PlayUntil(IsInMenu, 60));
  for (int i = 0; i < 3; ++i) ASSERT_NO_FATAL_FAILURE(PlayMatch(person));
  EXPECT_EQ(asked, "RateUs Invite ");
}

TEST(WholeLoop, ABoosterIsUnlockedTakenArmedUsedUpAndBoughtAgain) {
  StartAsKnown();
  CustomPrefs::SetFloat("coins_count", 300);
  // With 19 bounces the booster is still locked, and the matches below have to add what is
  // missing. Up to five are allowed, as a flight may pass without a bounce.
  CustomPrefs::SetInt("BoostersBounceCount", 19);
  {
    Person person;
    ASSERT_TRUE(person.PlayUntil(IsInMenu, 60));
    EXPECT_EQ(SpringState(), BoosterState::Locked);
    for (int i = 0; i < 5 && SpringState() == BoosterState::Locked; ++i) ASSERT_NO_FATAL_FAILURE(PlayMatch(person));
    ASSERT_EQ(SpringState(), BoosterState::Free) << "it bounced off an animal";
    ASSERT_NO_FATAL_FAILURE(OpenBoosters(person));
    // The first press takes the free booster, from Free to Available, and the second arms it, from
    // Available to Active.
    for (const auto state : {BoosterState::Available, BoosterState::Active}) {
      ActOnSpring(person);
      EXPECT_EQ(SpringState(), state);
    }
    ASSERT_TRUE(
        Person::Press(GUIScreenManager::Instance()->ScreenByType(GUIScreenType::BoostersMenu)->GetNode(), "cover"));
    ASSERT_TRUE(
        Person::Press(GUIScreenManager::Instance()->ScreenByType(GUIScreenType::BoostersMenu)->GetNode(), "continue"));
    // The boosters screen must be gone before the next match is started.
    ASSERT_TRUE(person.PlayUntil([] { return !Person::IsShown(GUIScreenType::BoostersMenu); }, 5));
    ASSERT_NO_FATAL_FAILURE(PlayMatch(person));
    EXPECT_EQ(SpringState(), BoosterState::Purchasable) << "it was used up";
    ASSERT_NO_FATAL_FAILURE(OpenBoosters(person));
    // Now the first press buys, with the coins at hand, and the second arms again.
    ActOnSpring(person);
    ActOnSpring(person);
    EXPECT_EQ(SpringState(), BoosterState::Active);
  }
  Person later;
  ASSERT_TRUE(later.PlayUntil(IsInMenu, 60));
  // The booster itself is saved but not that it was armed: Active before the end comes back as
  // Available.
  EXPECT_EQ(SpringState(), BoosterState::Available);
}
