/*
 * Drives the testers' console inside the running game: how it is opened and closed, how its log
 * shows entries, and what its commands change. Each test calls Open first, since View looks for a
 * node that has to be in the persistent part of the world. Press works through the buttons of that
 * view, while Do skips the view and runs a console option by its name. Tests of the hidden corners
 * and of the cheats also install the testers' tools, which bring the commands that Do looks for.
 */
#include "app/testers/testers_tools.h"
#include "core/gui/gui_popup_manager.h"
#include "core/platform/local_notification_manager.h"
#include "debug/cheats_service.h"
#include "debug/debug_tool.h"
#include "debug/debug_tool_view.h"
#include "economy/exchange/exchange_lots_data.h"
#include "economy/record/statistics_manager.h"
#include "gameplay/level/locations/background.h"
#include "meta/missions/missions_manager.h"
#include "tests/support/whole_game.h"
#include "toolkit/gui/image_animator.h"
#include "toolkit/platform/input_manager.h"

namespace {
class TestersTest : public WholeGame {
 protected:
  TestersTest() { CustomPrefs::SetInt("matches_finished", 5); }
  DebugTool& Tool() { return services_.Get<DebugTool>(); }
  Node& View() { return world_.Persistent().GetInChildren<DebugToolView>()->GetNode(); }
  void Press(const std::string& path) { View().Find(path)->Get<Button>()->OnClick(); }
  // Runs the first option with this name and returns with it, so the failure below is reached just
  // when no category has one. That failure is not fatal: the test goes on.
  void Do(const std::string& name) {
    for (const auto& category : Tool().Console().Categories())
      for (const auto* option : Tool().Console().OptionsOf(category))
        if (option->name == name) return option->action();
    ADD_FAILURE() << "there is no " << name;
  }
};

TEST_F(TestersTest, HiddenCornersOpenTheConsole) {
  Open();
  TestersTools::Install(Tool(), services_);
  EXPECT_FALSE(View().Find("tab")->IsActive());
  for (int i = 0; i < 9; ++i) {
    Input::key.Raise({.key = Key::Tab});
    // The cast gives null for a missing focus as well as for another kind of button, so both pass.
    EXPECT_FALSE(dynamic_cast<HiddenButton*>(Pointer::Focus().Get())) << "testers alone know of them";
  }
  // An opening adds 1 and a closing adds 10, so the 11 expected at the end stands for one of each;
  // a second opening would make it 12.
  int told = 0;
  const auto opened = Tool().DebugToolOpened.Subscribe([&] { ++told; });
  const auto closed = Tool().DebugToolClosed.Subscribe([&] { told += 10; });
  for (const char* corner : {"top left", "top right", "bottom right", "bottom left"}) Press(corner);
  StepFor(0.1);
  EXPECT_FALSE(View().Find("top left")->IsActive()) << "the corners are free for the game again";
  ASSERT_TRUE(View().Find("tab")->IsActive());
  Press("tab");
  StepFor(0.1);
  EXPECT_TRUE(View().Find("panel")->IsActive());
  LogInfo("<color={}", std::string(300'000, 'a'));  // a mark without an end ends nothing else
  LogInfo("A tale of a bear, a penguin and a road,\nwith a happy end");
  StepFor(0.1);
  auto& log = *View().GetInChildren<DebugLogView>();
  const auto& rows = *log.Get<Label>();
  // Half the height below the middle is the lower edge, and 2 more is just inside it: with a
  // height of 400 the point is at -198. The pointer has to be reported before the click, which
  // carries no place of its own.
  log.OnPointerUp(rows.TextPlace() * Vec2{0, 2 - rows.Layout().Size().y / 2});  // the last one
  log.OnClick();
  EXPECT_TRUE(View().Find("panel/log/entry/text")->Get<Label>()->Text().ends_with("road,\nwith a happy end"));
  Press("panel/log/entry");
  EXPECT_FALSE(View().Find("panel/log/entry")->IsActive());
  Screen::size = {720, 1280};
  StepFor(0.1);
  const Node& close = *View().Find("panel/close");
  // The position is taken through the canvas to the screen, where the button must stay more than
  // 20 short of the right edge at 720.
  EXPECT_LT((View().Get<Canvas>()->View() * close.WorldPosition()).x, 700);
  Press("panel/close");
  EXPECT_EQ(told, 11);
}

TEST_F(TestersTest, KeysOpenTheConsoleToo) {
  Open();
  InputManager keys({SDL_SCANCODE_LCTRL, SDL_SCANCODE_M});
  std::set<SDL_Scancode> held{SDL_SCANCODE_M};
  // The held keys come from the set, so M alone can be tried before both keys are down.
  keys.isHeld = [&](SDL_Scancode key) { return held.contains(key); };
  const auto pressed = keys.CombinationClicked.Subscribe([&] { Tool().Console().SetVisible(true); });
  keys.HandleInput();
  EXPECT_FALSE(View().Find("panel")->IsActive());
  held.insert(SDL_SCANCODE_LCTRL);
  keys.HandleInput();
  EXPECT_TRUE(View().Find("panel")->IsActive());
}

TEST_F(TestersTest, ACornerHintsAtItself) {
  Open();
  const auto& corner = *View().Find("top left")->Get<Image>();
  // The animator gets its image in the setup function, before Fade needs it.
  View()
      .Find("top left")
      ->Add<ImageAnimator>([&](auto& hint) { hint.image = View().Find("top left")->template Get<Image>(); })
      .Fade();
  float brightest = 0;
  // Sixty steps of a sixtieth make one second, in which the hint must rise to 0.4 and be gone
  // again. The peak is collected on the way because the end shows just the 0.
  for (int i = 0; i < 60; ++i) {
    StepFor(1. / 60);
    brightest = std::max(brightest, corner.color.a);
  }
  EXPECT_FLOAT_EQ(brightest, 0.4f);
  EXPECT_EQ(corner.color.a, 0);
}

TEST_F(TestersTest, CheatsActOnTheGame) {
  Open();
  TestersTools::Install(Tool(), services_);
  const auto& missions = MissionsManager::Instance()->CurrentMissions();
  Do("Complete All Missions");
  EXPECT_TRUE(std::ranges::all_of(missions, [](const auto& mission) { return mission->IsReached(); }));
  Do("Add Coins (1000000)");
  EXPECT_GE(StatisticsManager::Instance()->Coins(), 1e6f);
  // Two rounds, so that the command also has to move on from a background it chose itself.
  for (int i = 0; i < 2; ++i) {
    const auto type = TheLevel().CurrentBackground()->Type();
    Do("BackLocation");
    EXPECT_NE(TheLevel().CurrentBackground()->Type(), type);
    StepFor(0.1);
  }
  auto& lots = services_.Get<ExchangeLotsData>();
  // The exchange must succeed, or the missing timer checked below would prove nothing.
  ASSERT_TRUE(lots.Exchange(lots.Lots()[0]));
  Do("Delete Save Timers");
  EXPECT_FALSE(lots.TimeLeft(lots.Lots()[0].id));
  Do("LogLeaderboardInfo");
  Do("In an hour");
  // It has the id that "In an hour" has planned but another date, so the refusal depends on the
  // id. Once everything is cleared, the same data is accepted.
  const NotificationData again{.notificationId = "testId1", .fireDate = DateTime::Now() + std::chrono::hours(72)};
  EXPECT_FALSE(services_.Get<LocalNotificationManager>().RegisterLocalNotification(again)) << "it is planned";
  Do("Clear all");
  EXPECT_TRUE(services_.Get<LocalNotificationManager>().RegisterLocalNotification(again));
  Do("Send to Develop channel");  // there is no address
  Do("ForceUpdate (Rec)");
  EXPECT_TRUE(GUIPopupManager::Instance()->IsPopupActive(GUIPopupType::ForceUpdatePopup));
  Do("Hide ForceUpdate");
  StepFor(1);
  EXPECT_FALSE(GUIPopupManager::Instance()->IsAnyPopupActive());
  EXPECT_FALSE(services_.Get<ICheatsService>().IsEnabled(CheatType::IsAlwaysIdealKick));
}
}  // namespace
