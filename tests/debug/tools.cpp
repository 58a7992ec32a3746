/*
 * Exercises the debugging aids: the corner sequence, the console, the frame counter, the versions
 * printer with its settings, and the cheat panel. The simple parts are built on their own, while
 * the counter and the cheats come from their templates and run in a world that is stepped by hand.
 * The clock, the clipboard and the loggers are reached through static calls, so what a test does
 * there can outlast its own objects.
 */
#include "core/prefs/custom_prefs.h"
#include "debug/cheat_controller.h"
#include "debug/debug_console.h"
#include "debug/fps_counter.h"
#include "debug/logger_extension.h"
#include "debug/touch_sequence.h"
#include "debug/versions_viewer.h"
#include "engine/platform/clipboard.h"
#include "engine/reflect/member.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"

namespace {
struct Shop {};

TEST(TouchSequence, OpensOnlyForTheWholeOrder) {
  using enum Corner;
  TouchSequence sequence({{TopLeft, 1}, {TopRight, 1}, {TopLeft, 1}});
  int completed = 0;
  const auto heard = sequence.SequenceCompleted.Subscribe([&] { ++completed; });
  // Returns the completions so far, not those of this call alone.
  const auto press = [&](std::initializer_list<Corner> corners) {
    for (const Corner corner : corners) sequence.TryIncreaseSequenceTouchCount(corner);
    return completed;
  };
  // BottomLeft throws the progress away, and the last TopLeft is step one again. The TopLeft that
  // opens the next call is then wrong: it resets the sequence without counting as a new first
  // step, so that whole correct order completes nothing.
  EXPECT_EQ(press({TopLeft, TopRight, BottomLeft, TopLeft}), 0);
  EXPECT_EQ(press({TopLeft, TopRight, TopLeft}), 0);  // the first was a wrong one, and only that
  EXPECT_EQ(press({TopRight, TopLeft, TopRight, TopLeft}), 1);
  TouchSequence({}).TryIncreaseSequenceTouchCount(TopLeft);  // there is nothing to complete
}

TEST(DebugConsole, KeepsTheLogOfAllThreadsAndFiltersIt) {
  DebugConsole console;
  LoggerExtension::LogWarn(Shop{}, "no price");
  std::thread([] { LogError("from afar"); }).join();
  EXPECT_EQ(console.Log().size(), 2u);
  EXPECT_EQ(console.Log()[1].level, LogLevel::Error);
  // The filter ignores case and applies to lines logged before it was set.
  console.Filter = "[shop]";
  ASSERT_EQ(console.Log().size(), 1u);
  EXPECT_TRUE(console.Log()[0].text.ends_with("[Shop]: no price"));
  EXPECT_TRUE(LoggerExtension::LoggerNames().contains("Shop"));
  console.Filter = "";
  // By the end 602 lines have been logged; the oldest 102 go and the newest stays.
  for (int i = 0; i < 600; ++i) LogInfo("{}", i);
  EXPECT_EQ(console.Log().size(), 500u);
  EXPECT_TRUE(console.Log().back().text.ends_with("599"));
}

TEST(DebugConsole, ValuesAreReadAndWrittenAsText) {
  DebugConsole console;
  float coins = 5;
  console.AddNumber(
      "Coins", [&] { return coins; }, [&](float value) { coins = value; }, "Money");
  console.AddAction(
      "Spend", [&] { coins = 0; }, "Shop");
  EXPECT_EQ(console.Categories(), (std::vector<std::string>{"Money", "Shop"}));
  const auto* option = console.OptionsOf("Money")[0];
  // Text that is not a number from end to end leaves the value alone; "7 coins" must not be read
  // as 7.
  for (const char* text : {"", "many", "7 coins"}) option->set(text);
  EXPECT_EQ(option->get(), "5");
  option->set("12.5");
  EXPECT_EQ(coins, 12.5f);
}

TEST(FpsCounter, KnowsTheAverageFromTheStart) {
  Services services;
  World world(services);
  // Real time follows the game's own, so the speed of the machine does not matter. It starts at
  // 1000 to expose an average measured from zero: 60 frames over some 1001 seconds would show
  // about 0 instead of 60.
  Clock::Main().realNow = [] { return 1000 + Clock::Main().UnscaledNow(); };
  Node& counter = world.Instantiate(*Asset<Template>("templates/debug/frame-counter.json"));
  for (int i = 0; i < 60; ++i) world.Step();
  EXPECT_EQ(counter.Find("window/counter/text")->Get<Label>()->Text(), "60  (60)");
}

TEST(VersionsViewer, PrintsEachLineAndCopies) {
  std::string lines;
  const LogListener listener([&](LogLevel, std::string_view line) { lines += std::string(line) + "|"; });
  PackagesVersionsDataPrinter::ProcessVersionsText("one 1\n\ntwo 2", true);
  // The blank line in the middle is printed too, with prefix and indentation, while the clipboard
  // gets the text as it came.
  EXPECT_NE(lines.find("    one 1|[Versions Viewer]    |[Versions Viewer]    two 2|"), std::string::npos) << lines;
  EXPECT_EQ(Clipboard::Text(), "one 1\n\ntwo 2");
}
TEST(VersionsViewer, KeepsOverridesThatSaySomething) {
  VersionsViewerSettings settings;
  settings.SetCategoryOverrides({"other upm packages"});  // nothing said: it goes
  EXPECT_TRUE(settings.overridesForCategories.empty());
  settings.SetDontPrintInBuildForCategory("Ads", true);
  EXPECT_TRUE(settings.GetCategoryOverrides("ADS").dontPrintInBuild);
  settings.SetVersionOverride("Maps", "2");
  // Names match regardless of case, so this replaces the entry for Maps instead of adding a second
  // one.
  settings.SetVersionOverride("maps", "3");
  EXPECT_EQ(settings.overridesForFinders.size(), 1u);
  EXPECT_EQ(settings.GetFinderOverrides({"Other", "Maps"}).versionOverride, "3");
  settings.Reset();
  EXPECT_EQ(settings.overridesForCategories.size(), 1u);
}

struct Cheat : CheatButtonBase {
  REFLECT(Cheat)
  void OnButtonClick() override { ++clicks; }
  int clicks = 0;
};
TEST(CheatButton, WorksOnlyWhereCheatingIsAllowed) {
  for (const bool isAllowed : {false, true}) {
    Services services;
    World world(services);
    // FindMember goes by the field's name as text, so a renamed cheatBuild shows up only when the
    // test runs. The flag is set before the first step, ahead of the button and the cheat.
    auto& panel = *world.Instantiate(*Asset<Template>("templates/debug/cheats.json")).Get<CheatController>();
    *FindMember<bool>(panel, "cheatBuild") = isAllowed;
    Node& node = world.Root().AddChild("cheat");
    auto& button = node.Add<Button>();
    const auto& cheat = node.Add<Cheat>();
    world.Step();
    button.clicked.Raise();
    EXPECT_EQ(cheat.clicks, isAllowed ? 1 : 0);
  }
}
// Here cheatBuild keeps the value it has in the template, so the test also fails if the template
// is stored with cheating switched on.
TEST(CheatController, ItsSwitchesCountOnlyWhereCheatingIsAllowed) {
  Services services;
  World world(services);
  auto& node = world.Instantiate(*Asset<Template>("templates/debug/cheats.json"));
  auto& root = world.Root().AddChild("interface");
  root.Add<CheatUIRootMarker>();
  world.Step();
  const auto& panel = *node.Get<CheatController>();
  EXPECT_FALSE(panel.CheatBuid() || panel.DisableADS() || panel.ForceOpenContent());
  EXPECT_FALSE(node.Find("open")->IsActive());
  EXPECT_TRUE(root.IsActive());
}
}  // namespace
