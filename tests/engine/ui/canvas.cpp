#include "engine/ui/canvas.h"

#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "tests/engine/render/picture.h"

namespace {
class CanvasTest : public testing::Test {
 protected:
  CanvasTest() { Screen::size = {1136, 640}; }  // two units a pixel
  Node& Load(const std::string& children) {
    Node& canvas = world_.Instantiate(Template(
        "canvas", R"({"name": "canvas", "components": [{"type": "Canvas"}], "children": [)" + children + "]}"));
    world_.Step();
    return canvas;
  }
  void Send(PointerPhase phase, Vec2 pixel) {
    Input::pointer.Raise({phase, pixel});
    world_.Step();
  }
  void Tap(Vec2 pixel) {
    Send(PointerPhase::Down, pixel);
    Send(PointerPhase::Up, pixel);
  }
  Services services_;
  World world_{services_};
};

TEST_F(CanvasTest, RectanglesFollowTheirAnchors) {
  Node& canvas = Load(R"(
    {"name": "corner", "components": [{"type": "UiRect", "anchor": "tr", "position": [-50, -50], "size": [100, 100]}],
     "children": [{"name": "inner", "components": [{"type": "UiRect", "anchor": "bl", "position": [10, 20]}]}]},
    {"name": "bar", "components": [{"type": "UiRect", "anchor": [[0, 0], [1, 0]], "size": [-200, 80], "position": [0, 40]}]})");
  EXPECT_EQ(canvas.Find("corner")->WorldPosition(), Vec2(1136 - 50, 640 - 50));
  EXPECT_EQ(canvas.Find("corner/inner")->WorldPosition(), Vec2(1136 - 90, 640 - 80));
  EXPECT_EQ(canvas.Find("bar")->Get<UiRect>()->Size(), Vec2(2272 - 200, 80));
  Screen::size = {640, 640};  // narrower: the same height in units
  world_.Step();
  EXPECT_EQ(canvas.Find("corner")->WorldPosition(), Vec2(640 - 50, 640 - 50));
}

constexpr auto kTwoButtons = R"(
  {"name": "below", "components": [{"type": "UiRect", "size": [400, 400]}, {"type": "Image"}, {"type": "Button"}]},
  {"name": "above", "components": [{"type": "UiRect", "size": [100, 100]}, {"type": "Image"}, {"type": "Button"}]})";

TEST_F(CanvasTest, TheTopmostButtonIsClickedWhereItWasPressed) {
  Node& canvas = Load(kTwoButtons);
  std::string told;
  auto& above = *canvas.Find("above")->Get<Button>();
  const auto a = above.clicked.Subscribe([&] { told += "a"; }),
             b = canvas.Find("below")->Get<Button>()->clicked.Subscribe([&] { told += "b"; });
  const Vec2 middle = Screen::size / 2, beside = middle + Vec2{60, 0}, outside = middle + Vec2{300, 0};
  Tap(middle);
  Tap(beside);
  Tap(outside);
  EXPECT_EQ(std::exchange(told, {}), "ab");
  Send(PointerPhase::Down, middle);
  Send(PointerPhase::Up, beside);  // let go elsewhere
  above.SetInteractable(false);
  Tap(middle);  // covers what is below all the same
  EXPECT_EQ(told, "");
  EXPECT_TRUE(Pointer::IsOverInterface(middle) && !Pointer::IsOverInterface(outside));
  canvas.Find("above")->Add<CanvasGroup>([](CanvasGroup& g) { g.blocksRaycasts = false; });
  Tap(middle);
  EXPECT_EQ(std::exchange(told, {}), "b");
  Pointer::isOpen = [] { return false; };
  Tap(middle);
  Pointer::isOpen = [] { return true; };
  EXPECT_EQ(told, "");
}

TEST_F(CanvasTest, TheKeyboardReachesEveryButton) {
  Node& canvas = Load(R"(
    {"name": "left", "components": [{"type": "UiRect", "position": [-300, 0]}, {"type": "Image"}, {"type": "Button"}]},
    {"name": "right", "components": [{"type": "UiRect", "position": [300, 0]}, {"type": "Image"}, {"type": "Button"}]})");
  std::string told;
  const auto a = canvas.Find("left")->Get<Button>()->clicked.Subscribe([&] { told += "l"; }),
             b = canvas.Find("right")->Get<Button>()->clicked.Subscribe([&] { told += "r"; });
  for (const Key key : {Key::Tab, Key::Enter, Key::Right, Key::Enter, Key::Right, Key::Enter, Key::Tab, Key::Enter})
    Input::key.Raise({key});
  EXPECT_EQ(told, "lrrl");
}

TEST_F(CanvasTest, DraggingAListScrollsItAndClicksNothing) {
  Node& canvas = Load(R"(
    {"name": "list", "components": [{"type": "UiRect", "size": [400, 400]}, {"type": "Image"}, {"type": "Mask"}, {"type": "ScrollView", "content": "list/content"}],
     "children": [{"name": "content", "components": [{"type": "UiRect", "anchor": "t", "pivot": [0.5, 1], "size": [400, 1000]}, {"type": "LayoutGroup", "direction": "Vertical", "align": "Start"}],
       "children": [{"name": "row", "components": [{"type": "UiRect", "size": [400, 200]}, {"type": "Image"}, {"type": "Button"}]},
                    {"name": "row 2", "components": [{"type": "UiRect", "size": [400, 800]}, {"type": "Image"}]}]}]})");
  int clicks = 0;
  const auto heard = canvas.Find("list/content/row")->Get<Button>()->clicked.Subscribe([&] { ++clicks; });
  auto& list = *canvas.Find("list")->Get<ScrollView>();
  EXPECT_EQ(list.Progress().y, 0);
  const Vec2 start = Screen::size / 2 + Vec2{0, 60};
  Tap(start);
  EXPECT_EQ(clicks, 1);
  Send(PointerPhase::Down, start);
  for (int i = 1; i <= 10; ++i) Send(PointerPhase::Move, start + Vec2{0, 10.f * static_cast<float>(i)});
  EXPECT_NEAR(list.Progress().y, 200.f / 600, 0.01);
  Send(PointerPhase::Up, start + Vec2{0, 100});
  EXPECT_EQ(clicks, 1);
  for (int i = 0; i < 300; ++i) world_.Step();
  EXPECT_GT(list.Progress().y, 0.4f);  // it swung on
  Tap(start + Vec2{0, 80});            // the first row has left the window
  EXPECT_EQ(clicks, 1);
  list.SetProgress({0, 1});
  EXPECT_NEAR(canvas.Find("list/content")->Get<UiRect>()->position.y, 600, 0.1);
}

TEST_F(CanvasTest, TypingSlidingAndSwitching) {
  Node& canvas = Load(R"(
    {"name": "field", "components": [{"type": "UiRect", "position": [0, 400], "size": [400, 100]}, {"type": "Image"}, {"type": "InputField", "label": "field/text", "maxLength": 5}],
     "children": [{"name": "text", "components": [{"type": "UiRect", "size": [400, 100]}, {"type": "Label"}]}]},
    {"name": "slider", "components": [{"type": "UiRect", "size": [400, 100]}, {"type": "Image"}, {"type": "Slider"}]},
    {"name": "toggle", "components": [{"type": "UiRect", "position": [0, -400], "size": [200, 100]}, {"type": "Image"},
       {"type": "Toggle", "track": "toggle", "knob": "toggle/knob", "trackOn": "art/screens/toggle-on.svg#track", "trackOff": "art/screens/toggle-off.svg#track",
        "knobOn": "art/screens/toggle-on.svg#knob", "knobOff": "art/screens/toggle-off.svg#knob"}],
     "children": [{"name": "knob", "components": [{"type": "UiRect"}, {"type": "Image", "isRaycastTarget": false}]}]})");
  const Vec2 middle = Screen::size / 2;
  auto& field = *canvas.Find("field")->Get<InputField>();
  Input::text.Raise("lost");
  Tap(middle + Vec2{0, 200});
  Input::text.Raise("pé<ngu");
  Input::key.Raise({Key::Left});
  Input::key.Raise({Key::Backspace});
  EXPECT_EQ(field.Text(), "pé<g");
  Tap(middle + Vec2{100, 0});
  EXPECT_NEAR(canvas.Find("slider")->Get<Slider>()->Value(), 1, 0.01);
  Input::text.Raise("lost");
  EXPECT_EQ(field.Text(), "pé<g");
  Tap(middle - Vec2{0, 200});
  EXPECT_TRUE(canvas.Find("toggle")->Get<Toggle>()->IsOn());
}

// The drawn-up screens come out of the same data as their mock-ups.
TEST_F(CanvasTest, ScreensLookLikeTheirLayout) {
  Node* shown = nullptr;
  for (const char* name : {"settings", "exchange", "missions", "game"}) {
    if (shown) shown->Destroy();
    shown = &Load(std::string(R"({"template": "layout:)") + name + "\"}");
    ExpectPicture(Drawn([](Painter& painter) { Canvas::DrawAll(painter); }, {0.5f, 0.7f, 0.9f, 1}, {1136, 640}),
                  std::string("screen-") + name);
  }
}
}  // namespace
