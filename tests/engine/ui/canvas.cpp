/*
 * Checks the interface from layout to input: anchors, buttons, lists, sliders, text fields, the
 * keyboard's focus and boards in the world. Tests load nodes from JSON, send taps and keys, and
 * look at values, positions or a string to which each click adds a letter. Pointer positions are
 * pixels, while sizes and positions of nodes are units. A canvas is 1280 units high, so on the
 * fixture's screen of 1136 by 640 pixels one pixel is two units. Layout changes need a Step before
 * they can be read.
 */
#include "engine/ui/canvas.h"

#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "tests/engine/render/picture.h"
#include "tests/engine/ui/canvas_test.h"

namespace {
TEST_F(CanvasTest, RectanglesFollowTheirAnchors) {
  Node& canvas = Load(R"(
    {"name": "corner", "components": [{"type": "UiRect", "anchor": "tr", "position": [-50, -50], "size": [100, 100]}],
     "children": [{"name": "inner", "components": [{"type": "UiRect", "anchor": "bl", "position": [10, 20]}]}]},
    {"name": "bar", "components": [{"type": "UiRect", "anchor": [[0, 0], [1, 0]], "size": [-200, 80], "position": [0, 40]}]})");
  // The middle of the canvas is the origin, so its top right corner is at (1136, 640), half of
  // 2272 by 1280.
  EXPECT_EQ(canvas.Find("corner")->WorldPosition(), Vec2(1136 - 50, 640 - 50));
  // The corner node reaches from (1036, 540) to (1136, 640). Its child stands 10 and 20 from the
  // bottom left of that: (1046, 560).
  EXPECT_EQ(canvas.Find("corner/inner")->WorldPosition(), Vec2(1136 - 90, 640 - 80));
  // Between two different anchors the size is added to the stretch: 2272 - 200 wide. Both anchors
  // have the same height, so 80 stays as it is.
  EXPECT_EQ(canvas.Find("bar")->Get<UiRect>()->Size(), Vec2(2272 - 200, 80));
  Screen::size = {640, 640};  // narrower: the same height in units
  world_.Step();
  // A square screen gives 1280 by 1280 units, so the right edge moves in to 640.
  EXPECT_EQ(canvas.Find("corner")->WorldPosition(), Vec2(640 - 50, 640 - 50));
}

// The later sibling lies on top: the small button covers the middle of the large one.
constexpr auto kTwoButtons = R"(
  {"name": "below", "components": [{"type": "UiRect", "size": [400, 400]}, {"type": "Image"}, {"type": "Button"}]},
  {"name": "above", "components": [{"type": "UiRect", "size": [100, 100]}, {"type": "Image"}, {"type": "Button"}]})";

TEST_F(CanvasTest, TheTopmostButtonIsClickedWhereItWasPressed) {
  Node& canvas = Load(kTwoButtons);
  std::string told;
  auto& above = *canvas.Find("above")->Get<Button>();
  const auto a = above.clicked.Subscribe([&] { told += "a"; }),
             b = canvas.Find("below")->Get<Button>()->clicked.Subscribe([&] { told += "b"; });
  // In units, beside is 120 from the middle: past the small button's edge at 50, within the large
  // one's at 200. Outside is 600 away and meets neither.
  const Vec2 middle = Screen::size / 2, beside = middle + Vec2{60, 0}, outside = middle + Vec2{300, 0};
  Tap(middle);
  Tap(beside);
  Tap(outside);
  EXPECT_EQ(std::exchange(told, {}), "ab");
  Send(PointerPhase::Down, middle);
  // Pressed on one button and let go over the other: neither counts as clicked.
  Send(PointerPhase::Up, beside);  // let go elsewhere
  above.SetInteractable(false);
  Tap(middle);  // covers what is below all the same
  EXPECT_EQ(told, "");
  EXPECT_TRUE(Pointer::IsOverInterface(middle) && !Pointer::IsOverInterface(outside));
  // A button that is switched off still stops taps; only when its group lets them through do they
  // reach the one below.
  canvas.Find("above")->Add<CanvasGroup>([](CanvasGroup& g) { g.blocksRaycasts = false; });
  Tap(middle);
  EXPECT_EQ(std::exchange(told, {}), "b");
  // While this says no, taps reach nothing. It is shared by all tests, so it is put back right
  // after.
  Pointer::isOpen = [] { return false; };
  Tap(middle);
  Pointer::isOpen = [] { return true; };
  EXPECT_EQ(told, "");
}

TEST_F(CanvasTest, AButtonShrunkToNothingTakesNoTaps) {
  Node& canvas = Load(kTwoButtons);
  std::string told;
  const auto a = canvas.Find("above")->Get<Button>()->clicked.Subscribe([&] { told += "a"; }),
             b = canvas.Find("below")->Get<Button>()->clicked.Subscribe([&] { told += "b"; });
  // With a scale of zero no inverse can bring a point into the button's own space. It must count
  // as missed, both in the middle and far away.
  canvas.Find("above")->SetScale({});
  Tap(Screen::size / 2);
  Tap(Screen::size / 2 + Vec2{300, 0});
  EXPECT_EQ(told, "b");
}

TEST_F(CanvasTest, TheKeyboardReachesEveryButton) {
  Node& canvas = Load(R"(
    {"name": "left", "components": [{"type": "UiRect", "position": [-300, 0]}, {"type": "Image"}, {"type": "Button"}]},
    {"name": "right", "components": [{"type": "UiRect", "position": [300, 0]}, {"type": "Image"}, {"type": "Button"}]},
    {"name": "outside", "components": [{"type": "UiRect", "position": [0, 900]}, {"type": "Image"}, {"type": "Button"}]})");
  std::string told;
  const auto a = canvas.Find("left")->Get<Button>()->clicked.Subscribe([&] { told += "l"; }),
             b = canvas.Find("right")->Get<Button>()->clicked.Subscribe([&] { told += "r"; });
  // Tab takes the first button, Right the second. Another Right finds nothing further and stays,
  // so "r" comes twice, and Tab then wraps to the first. The third button lies at 900, above the
  // canvas edge at 640, and is passed over.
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
  // 120 units above the middle, so on the first row, which fills the upper half of the window.
  const Vec2 start = Screen::size / 2 + Vec2{0, 60};
  Tap(start);
  EXPECT_EQ(clicks, 1);
  Send(PointerPhase::Down, start);
  for (int i = 1; i <= 10; ++i) Send(PointerPhase::Move, start + Vec2{0, 10.f * static_cast<float>(i)});
  // The drag of 100 pixels moves the content by 200 units, and it can move by 1000 - 400 = 600 in
  // all.
  EXPECT_NEAR(list.Progress().y, 200.f / 600, 0.01);
  Send(PointerPhase::Up, start + Vec2{0, 100});
  EXPECT_EQ(clicks, 1);
  for (int i = 0; i < 300; ++i) world_.Step();
  EXPECT_GT(list.Progress().y, 0.4f);  // it swung on
  // 140 pixels are 280 units above the middle, while the list ends at 200: a row that has scrolled
  // out there must not take the tap.
  Tap(start + Vec2{0, 80});            // the first row has left the window
  EXPECT_EQ(clicks, 1);
  list.SetProgress({0, 1});
  // The content hangs from the top by its upper edge, so its position is the distance scrolled.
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
  // Nothing has the focus yet, so the text goes nowhere.
  Input::text.Raise("lost");
  Tap(middle + Vec2{0, 200});
  Input::text.Raise("pé<ngu");
  Input::key.Raise({Key::Left});
  Input::key.Raise({Key::Backspace});
  // Five characters fit, counted as characters and not as bytes, which leaves "pé<ng". Left goes
  // before the g, and Backspace takes the n.
  EXPECT_EQ(field.Text(), "pé<g");
  Tap(middle + Vec2{100, 0});
  // 100 pixels are 200 units, the right end of a slider 400 wide. The tap also takes the focus
  // from the field, so the next text is lost again.
  EXPECT_NEAR(canvas.Find("slider")->Get<Slider>()->Value(), 1, 0.01);
  Input::text.Raise("lost");
  EXPECT_EQ(field.Text(), "pé<g");
  Tap(middle - Vec2{0, 200});
  EXPECT_TRUE(canvas.Find("toggle")->Get<Toggle>()->IsOn());
}

TEST_F(CanvasTest, TheOrderOfCanvasesMayChange) {
  constexpr auto kCanvas = R"({"name": "canvas", "components": [{"type": "Canvas"}], "children": [
    {"name": "button", "components": [{"type": "UiRect", "size": [400, 400]}, {"type": "Image"}, {"type": "Button"}]}]})";
  const Template canvas("canvas", kCanvas);
  std::string told;
  std::vector<Node*> roots;
  std::vector<Subscription> heard;
  for (const char name : {'a', 'b'}) {
    roots.push_back(&world_.Instantiate(canvas));
    // Takes the letter by value, as the loop's variable is gone when a tap comes.
    heard.push_back(roots.back()->Find("button")->Get<Button>()->clicked.Subscribe([&told, name] { told += name; }));
  }
  const Vec2 middle = Screen::size / 2;
  Tap(middle);
  roots[0]->Get<Canvas>()->order = 1;
  Tap(middle);
  roots[1]->SetLocal({.z = 5});  // order counts more
  Tap(middle);
  roots[0]->Get<Canvas>()->order = 0;
  Tap(middle);
  // With equal orders the later canvas wins: b. Order 1 brings a to the front, and a greater z for
  // b does not change that. With equal orders again, b is back.
  EXPECT_EQ(std::exchange(told, {}), "baab");
  // A part is lifted in front of what covers it, and sinks back; what fades and locks it stays in force.
  auto& lifted = roots[0]->Find("button")->Add<Canvas>([](Canvas& c) { c.order = 9; });
  Tap(middle);
  auto& group = roots[0]->Add<CanvasGroup>();
  // The lifted button still obeys the group above it: locked, it swallows the tap without a click,
  // and without blocking it lets the tap through to b. That makes "abb" with the first and last
  // taps.
  group.isInteractable = false;
  Tap(middle);
  group.blocksRaycasts = false;
  Tap(middle);
  group.Destroy();
  lifted.Destroy();
  Tap(middle);
  EXPECT_EQ(told, "abb");
}

TEST_F(CanvasTest, ABoardInTheWorldTakesTapsThroughTheCamera) {
  Node& camera = world_.Root().AddChild("camera");
  camera.Add<Camera>([](Camera& c) { c.size = 320; });
  camera.SetPosition({5000, 100});
  Node& board = world_.Instantiate(Template("board", R"({"name": "board", "position": [5200, 100], "angle": 90,
    "components": [{"type": "Canvas", "isInWorld": true}, {"type": "UiRect", "position": [5200, 100], "size": [300, 100]}],
    "children": [{"name": "button", "components": [{"type": "UiRect", "anchor": "r", "size": [100, 100]}, {"type": "Image"}, {"type": "Button"}]}]})"));
  int clicks = 0;
  const auto heard = board.Find("button")->Get<Button>()->clicked.Subscribe([&] { ++clicks; });
  world_.Step();
  // The camera shows one unit per pixel, so this is (5200, 250) in the world. The board is turned
  // by 90 degrees about (5200, 100), which puts its right end 150 units above that.
  Tap(Screen::size / 2 + Vec2{200, 150});  // its right end points up
  EXPECT_EQ(clicks, 1);
  // Here the button would be if the board's angle were ignored.
  Tap(Screen::size / 2 + Vec2{350, 0});
  EXPECT_EQ(clicks, 1);
}

TEST_F(CanvasTest, KeysGoToWhatHasTheFocusAndCanBeReached) {
  Node& canvas = Load(R"(
    {"name": "left", "components": [{"type": "UiRect", "position": [-600, 0]}, {"type": "Image"}, {"type": "Button"}]},
    {"template": "templates/ui/input.json", "name": "field"},
    {"template": "templates/ui/slider.json", "name": "slider", "components": [{"type": "UiRect", "position": [0, -300]}]},
    {"name": "popup", "active": false, "components": [{"type": "UiRect", "anchor": "fill", "size": [0, 0]}, {"type": "Image"}]})");
  int clicks = 0;
  const auto heard = canvas.Find("left")->Get<Button>()->clicked.Subscribe([&] { ++clicks; });
  auto& field = *canvas.Find("field")->Get<InputField>();
  auto& slider = *canvas.Find("slider")->Get<Slider>();
  // The fold raises the keys one by one, from left to right.
  const auto press = [](auto... keys) { (Input::key.Raise({keys}), ...); };
  press(Key::Tab, Key::Tab);
  Input::text.Raise("ab");
  // Left puts the caret between the letters, and Delete takes the b. The Space key neither types,
  // as text comes through its own event, nor moves the focus.
  press(Key::Left, Key::Space, Key::Delete);  // stays in the text
  EXPECT_EQ(field.Text(), "a");
  press(Key::Down, Key::Right, Key::Right);
  // Down left the field for the slider, which uses Right for its value instead of passing the
  // focus on.
  EXPECT_NEAR(slider.Value(), 0.7f, 0.001f);
  press(Key::Tab, Key::Enter);
  EXPECT_EQ(clicks, 1);
  canvas.Find("popup")->SetActive(true);
  // The popup covers the whole canvas, so the left button, though it had the focus, can't be
  // pressed by key either.
  press(Key::Enter, Key::Space);
  EXPECT_EQ(clicks, 1);
}

TEST_F(CanvasTest, AFrameShowsWhereTheKeyboardIs) {
  Load(R"(
    {"name": "button", "components": [{"type": "UiRect", "size": [400, 200]}, {"type": "Image"}, {"type": "Button"}]},
    {"template": "templates/ui/toggle.json", "name": "toggle", "components": [{"type": "UiRect", "position": [600, 0]}]})");
  // Yellow pixels left of the toggle, and from there on.
  const auto frames = [&] {
    world_.Step();
    // The size is passed on because Drawn sets Screen::size: its default would shrink the screen
    // for the taps and layouts that follow.
    const Pixels picture = Drawn([](Painter& painter) { Canvas::DrawAll(painter); }, {0, 0, 0, 1}, Screen::size);
    std::pair<int, int> yellow;
    for (int y = 0; y < picture.height; ++y)
      for (int x = 0; x < picture.width; ++x)
        if ((picture.At(x, y) & 0xFFFFFF) == 0x0DC7FF) ++(x < 740 ? yellow.first : yellow.second);
    return std::pair(yellow.first > 500, yellow.second > 100);
  };
  EXPECT_EQ(frames(), std::pair(false, false));
  Input::key.Raise({Key::Tab});
  EXPECT_EQ(frames(), std::pair(true, false));
  Input::key.Raise({Key::Tab});
  EXPECT_EQ(frames(), std::pair(false, true));
  // A tap on the empty corner takes the focus away, and the frame with it.
  Tap({5, 5});
  EXPECT_EQ(frames(), std::pair(false, false));
}

TEST_F(CanvasTest, TheKeyboardScrollsToWhatAListHides) {
  Node& canvas = Load(R"(
    {"name": "list", "components": [{"type": "UiRect", "size": [400, 400]}, {"type": "Image"}, {"type": "Mask"}, {"type": "ScrollView", "content": "list/content"}],
     "children": [{"name": "content", "components": [{"type": "UiRect", "anchor": "t", "pivot": [0.5, 1]}, {"type": "LayoutGroup", "direction": "Vertical", "fit": true}],
       "children": [{"name": "a", "components": [{"type": "UiRect", "size": [400, 300]}, {"type": "Image"}, {"type": "Button"}]},
                    {"name": "b", "components": [{"type": "UiRect", "size": [400, 300]}, {"type": "Image"}, {"type": "Button"}]},
                    {"name": "c", "components": [{"type": "UiRect", "size": [400, 300]}, {"type": "Image"}, {"type": "Button"}]}]}]})");
  auto& list = *canvas.Find("list")->Get<ScrollView>();
  std::string told;
  const auto heard = canvas.Find("list/content/c")->Get<Button>()->clicked.Subscribe([&] { told += "c"; });
  for (int i = 0; i < 3; ++i) {
    Input::key.Raise({Key::Down});
    // The list follows the focus only as steps pass, so each key gets one.
    world_.Step();
  }
  // The rows are 300 high in a window of 400, so the last is wholly seen only at the very end.
  EXPECT_NEAR(list.Progress().y, 1, 0.01);
  Input::key.Raise({Key::Enter});
  EXPECT_EQ(told, "c");
}

TEST_F(CanvasTest, AListScrollsToAnElement) {
  Node& canvas = Load(R"(
    {"name": "list", "components": [{"type": "UiRect", "size": [400, 400]}, {"type": "ScrollView", "content": "list/content"}],
     "children": [{"name": "content", "components": [{"type": "UiRect", "anchor": "t", "pivot": [0.5, 1], "size": [400, 2000]}],
       "children": [{"name": "first", "components": [{"type": "UiRect", "anchor": "t", "position": [0, -50]}]},
                    {"name": "middle", "components": [{"type": "UiRect"}]}]}]})");
  auto& list = *canvas.Find("list")->Get<ScrollView>();
  const auto heightOf = [&](const char* item, float offset) {
    const Node& node = *canvas.Find(std::string("list/content/") + item);
    // Asked twice, as the second call starts from a list that has already moved and must find the
    // same place.
    for (int again = 0; again < 2; ++again) {
      list.ScrollToElement(*node.Get<UiRect>(), {0.5f, offset});
      world_.Step();
    }
    return node.WorldPosition().y;
  };
  EXPECT_NEAR(heightOf("middle", 0.5f), 0, 0.01);
  // Offset 0 puts the element at the bottom of the window and 1 at the top. It is 100 high, so its
  // middle ends up 50 inside the edges at -200 and 200.
  EXPECT_NEAR(heightOf("middle", 0), -150, 0.01);
  EXPECT_NEAR(heightOf("middle", 1), 150, 0.01);
  // Bringing it to the middle would pull the content below its top. The list stays at its start,
  // where the element stands 50 below 200.
  EXPECT_NEAR(heightOf("first", 0.5f), 150, 0.01);  // the list ends there
}

TEST_F(CanvasTest, AListGivesWayAtItsEndAndComesBack) {
  Node& canvas = Load(R"(
    {"name": "list", "components": [{"type": "UiRect", "size": [400, 400]}, {"type": "Image"}, {"type": "ScrollView", "content": "list/content"}],
     "children": [{"name": "content", "components": [{"type": "UiRect", "anchor": "t", "pivot": [0.5, 1], "size": [400, 1000]}]}]})");
  auto& content = *canvas.Find("list/content")->Get<UiRect>();
  int released = 0;
  const auto heard = canvas.Find("list")->Get<ScrollView>()->released.Subscribe([&] { ++released; });
  const Vec2 start = Screen::size / 2;
  Send(PointerPhase::Down, start);
  for (int i = 1; i <= 10; ++i) Send(PointerPhase::Move, start - Vec2{0, 8.f * static_cast<float>(i)});
  EXPECT_LT(content.position.y, -20);
  // The pointer went down 160 units, but past its end the list follows with less than that.
  EXPECT_GT(content.position.y, -100);
  Send(PointerPhase::Up, start - Vec2{0, 80});
  for (int i = 0; i < 90; ++i) world_.Step();
  // Compared exactly: the spring back must come to rest at the end and not just draw near it.
  EXPECT_EQ(content.position.y, 0);
  EXPECT_EQ(released, 1);
}

TEST_F(CanvasTest, TextsStayWithinTheirButton) {
  Node& canvas = Load(
      R"({"template": "templates/ui/button-yellow.json", "name": "buy", "children": [{"name": "price", "active": true}]})");
  auto& label = *canvas.Find("buy/text")->Get<Label>();
  for (const char* text : {"5", "850", "12,500", "1,250,000"}) {
    label.SetText(text);
    world_.Step();
    const auto edge = [&](const char* path, float side) {
      const Node& node = *canvas.Find(path);
      // An edge is half the width from the position, which holds for rectangles with the pivot in
      // their middle and no scaling.
      return node.WorldPosition().x + side * node.Get<UiRect>()->Size().x / 2;
    };
    const float left = edge("buy/text", -1) - edge("buy", -1), right = edge("buy", 1) - edge("buy/price", 1);
    // Equal margins mean that text and price are centred together as one group, however long the
    // text is, with 14 units between them.
    EXPECT_NEAR(left, right, 0.1) << text;
    EXPECT_GE(left, 23.9) << text;
    EXPECT_NEAR(edge("buy/price", -1) - edge("buy/text", 1), 14, 0.1) << text;
  }
}
}  // namespace
