/*
 * Checks the timed callbacks of a scale tween and the fitting of a panel into narrow windows. The
 * fixture builds nodes from JSON, changes the screen size and steps the world so that components
 * can react.
 */
#include "core/gui/narrow_window_fitter.h"
#include "core/gui/tweens.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace {
class GuiTest : public testing::Test {
 protected:
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  Node& Load(const std::string& json) { return world_.Instantiate(Template("gui", json)); }
  void Resize(Vec2 size) {
    // Set before the event is raised, so that a listener that reads Screen::size finds the new
    // value.
    Screen::size = size;
    Screen::resized.Raise(size);
    Steps(1);
  }
  Services services_;
  World world_{services_};
};
}  // namespace

TEST_F(GuiTest, TweensCallOnItsWayThereOnly) {
  auto& tween = world_.Root().AddChild("tween").Add<TweenScale>([](TweenScale& t) { t.duration = 0.5f; });
  std::string told;
  // The time is a share of the way, not seconds: 0.75 comes within a tween of half a second.
  tween.AddTimedCallback("late", 0.75f, [&](Tweener&) { told += "late "; });
  tween.AddTimedCallback("half", 0.5f, [&](Tweener&) { told += "half "; });
  // The name is taken, so the first callback stays and this one is dropped.
  tween.AddTimedCallback("half", 0.1f, [&](Tweener&) { told += "never "; });
  tween.SetEndState();
  Steps(31);
  // The way back passes both marks and tells nothing.
  tween.SetBeginState();
  Steps(31);
  EXPECT_EQ(told, "half late ");
  tween.RemoveTimedCallback("late");
  tween.SetEndState();
  Steps(31);
  EXPECT_EQ(told, "half late half ");
}

TEST_F(GuiTest, APanelShrinksIntoANarrowWindowAndGrowsNoFurther) {
  Node& panel = Load(R"({"name": "panel", "components": [{"type": "NarrowWindowFitter"}]})");
  constexpr float kWidth = 1600;
  for (const Vec2 window : {Vec2{600, 1000}, Vec2{480, 1200}}) {
    Resize(window);
    const float width = kWidth * Screen::Ratio() * panel.Scale().x;
    // The fitted panel has to fill between 90 and 100 per cent of the window, so for a width of
    // 600 it lies between 540 and 600.
    EXPECT_LT(width, window.x);
    EXPECT_GT(width, window.x * 0.9f);
  }
  Resize({1280, 720});
  EXPECT_EQ(panel.Scale(), Vec2(1, 1));
}
