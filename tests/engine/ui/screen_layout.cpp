/*
 * Loads screens by name into a canvas, taps their widgets and compares what they draw with named
 * pictures. Including writes the JSON child that pulls in one screen, and Load wraps it in a
 * canvas and steps the world before the test searches or taps it. The tests destroy a screen
 * before loading the next, because the world is shared within a test.
 */
#include "engine/ui/screen_layout.h"

#include <nlohmann/json.hpp>

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/toggle.h"
#include "tests/engine/render/picture.h"
#include "tests/engine/ui/canvas_test.h"

namespace {
class ScreenLayoutTest : public CanvasTest {};

std::string Including(const std::string& name) { return R"({"name": "screen", "template": "layout:)" + name + "\"}"; }

TEST_F(ScreenLayoutTest, EveryScreenLoads) {
  const auto screens = nlohmann::json::parse(Files::ReadAsset("art/screens/layouts.json"));
  for (const auto& [name, screen] : screens.items()) EXPECT_NO_THROW(Load(Including(name)).Destroy()) << name;
  EXPECT_ANY_THROW(ScreenLayoutTemplate("nowhere"));
  EXPECT_ANY_THROW(ScreenLayoutTemplate("menu/nothing"));
}

TEST_F(ScreenLayoutTest, DrawnButtonsTogglesAndBarsWork) {
  Node& settings = *Load(Including("settings")).Find("screen");
  int clicks = 0;
  const auto heard = settings.Find("panel/rate us")->Get<Button>()->clicked.Subscribe([&] { ++clicks; });
  // Turns units from the middle of the screen, y upward, into pixels, y downward. At two units a
  // pixel, (400, -162) becomes (568 + 200, 320 + 81) = (768, 401).
  const auto pixel = [](float x, float y) { return Screen::size / 2 + Vec2{x, -y} * Screen::Ratio(); };
  Tap(pixel(400, -162));
  EXPECT_EQ(clicks, 1);
  const auto& music = *settings.Find("panel/Music row/Music toggle")->Get<Toggle>();
  EXPECT_TRUE(music.IsOn());
  Tap(pixel(-584, -16));  // on the row's icon
  EXPECT_FALSE(music.IsOn());
  settings.Destroy();
  const Node& bar = *Load(Including("game")).Find("screen/distance bar/distance bar fill");
  EXPECT_NEAR(bar.Get<Image>()->fillAmount, 0.42, 0.01);
  EXPECT_FALSE(Pointer::IsOverInterface(Screen::size / 2));
}

TEST_F(ScreenLayoutTest, ScreensLookAsDrawn) {
  for (const std::string name : {"settings", "missions", "exchange", "game"}) {
    const bool hasCounters = name == "exchange" || name == "game";
    Node& canvas = Load(Including(name) + (hasCounters ? "," + Including("counters") : ""));
    ExpectPicture(Drawn([](Painter& painter) { Canvas::DrawAll(painter); }, {0.5f, 0.7f, 0.9f, 1}, {1136, 640}),
                  "screen-" + name);
    // DrawAll is given no canvas to choose, so one left standing would show up in the next picture
    // as well.
    canvas.Destroy();
  }
}

TEST_F(ScreenLayoutTest, WidgetsLookAsDrawn) {
  world_.Instantiate(Template("widgets", Files::Read("tests/fixtures/widgets.json")));
  world_.Step();
  ExpectPicture(Drawn([](Painter& painter) { Canvas::DrawAll(painter); }, Color::FromText("#BFE2F5"), {1136, 640}),
                "widgets");
}
}  // namespace
