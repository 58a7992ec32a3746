/*
 * Checks how nodes are placed and sized: cells along a layouter, children of a grid, factors that
 * follow the screen, and rects on a canvas. Most tests set the screen size first, load a small
 * tree from JSON, let the world take a step, and compare positions and sizes worked out by hand.
 * Resizing changes the shared screen size and raises its event, which the layouts follow. Screen
 * size, safe area and size factors belong to the whole program and not to a single world, so each
 * test sets those it depends on. Warnings are collected and compared as well.
 */
#include "core/logging/custom_debug.h"
#include "engine/physics/collider.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/particle_emitter.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "toolkit/layout/canvas_scale_factor_adapter.h"
#include "toolkit/layout/content_size_fitter.h"
#include "toolkit/layout/grid.h"
#include "toolkit/layout/layout_handlers.h"
#include "toolkit/layout/layouter.h"
#include "toolkit/layout/safe_area_adapter.h"
#include "toolkit/layout/size_setters.h"

namespace {
class LayoutTest : public testing::Test {
 protected:
  LayoutTest() { BuildInfo::IsDebugBuild = true; }
  // The step lets the new components do their first layout before the test looks at them.
  Node& Load(const std::string& json) {
    Node& node = world_.Instantiate(Template("layout", json));
    world_.Step();
    return node;
  }
  void Resize(Vec2 size) {
    // The size is set before the event, so listeners that read it while being told get the new
    // one.
    Screen::size = size;
    Screen::resized.Raise(size);
    world_.Step();
  }
  // Declared before the listener that writes to it and before the world. Members are destroyed in
  // reverse order, so messages logged while the world goes down still find it.
  std::string told_;  // warnings and errors
  LogListener log_{[this](LogLevel level, std::string_view text) {
    if (level != LogLevel::Info) told_ += text;
  }};
  Services services_;
  World world_{services_};
};

TEST_F(LayoutTest, ALayouterDividesItsLengthAmongItsCells) {
  using enum GUILayoutCellType;
  using enum GUILayouterType;
  struct Case {
    GUILayouterType type;
    bool isInversed;
    std::vector<std::pair<GUILayoutCellType, float>> cells;
    std::vector<std::pair<float, float>> expected;  // from, to
    std::string error = {};
  };
  // Of 1000 pixels the first cell takes 200 and the second 0.3 of the whole, 300. The remaining
  // 500 are shared by weight, 250 each. Inversed, the same lengths are laid from the far end. In
  // the vertical case 400 of 500 remain and are split 3 to 1 into 300 and 100.
  const std::vector<std::pair<GUILayoutCellType, float>> mixed{
      {FixedSize, 200}, {RelativeFixedSize, 0.3f}, {Flexible, 1}, {Flexible, 1}};
  const std::vector<Case> cases{
      {Horizontal, false, mixed, {{0, 200}, {200, 500}, {500, 750}, {750, 1000}}},
      {Horizontal, true, mixed, {{800, 1000}, {500, 800}, {250, 500}, {0, 250}}},
      {Vertical, false, {{FixedSize, 100}, {Flexible, 3}, {Flexible, 1}}, {{0, 100}, {100, 400}, {400, 500}}},
      {Horizontal, false, {{FixedSize, 10.5f}, {FixedSize, 10}}, {{0, 10.5f}, {10, 20}}},  // begins on whole pixels
      {Horizontal,
       false,
       {{FixedSize, 200}, {Flexible, 0}},
       {{0, 200}, {200, 200}},
       "bar: Weights for flexible cells is 0!"}};
  for (std::size_t n = 0; n < cases.size(); ++n) {
    SCOPED_TRACE(n);
    const Case& c = cases[n];
    Node& bar = world_.Root().AddChild("bar");
    auto& layouter = bar.Add<GUILayouter>([&](GUILayouter& l) {
      l.layouterType = c.type;
      l.isInversed = c.isInversed;
    });
    for (const auto& [type, size] : c.cells)
      bar.AddChild("cell").Add<GUILayoutCell>([&, t = type, s = size](GUILayoutCell& cell) {
        cell.cellType = t;
        cell.sizeValue = s;
      });
    // Drops earlier messages, so that only those of the layout below are compared.
    told_.clear();
    // The area is given directly, so this test needs neither a window size nor an orientation
    // manager.
    layouter.SetOccupiedPixels({{}, {1000, 500}});
    EXPECT_EQ(told_, c.error);
    std::size_t i = 0;
    for (const Node& child : bar.Children()) {
      const auto [from, to] = c.expected[i++];
      // Across its direction a cell spans the whole area, centred on zero: 500 high gives -250 to
      // 250, 1000 wide gives -500 to 500.
      const Rect expected = c.type == Horizontal ? Rect{{from, -250}, {to, 250}} : Rect{{-500, from}, {500, to}};
      EXPECT_EQ(child.Get<GUILayoutCell>()->ReceivedRect(), expected);
      // A cell's node stands in the middle of its part: from 200 to 500 it is at 350.
      EXPECT_EQ(child.Position(), c.type == Horizontal ? Vec2((from + to) / 2, 0) : Vec2(0, (from + to) / 2));
    }
  }
}

// A picture on the left; on the right a column with a place to tap at its foot.
TEST_F(LayoutTest, CellsFillWhatLiesInThemAndFollowTheWindow) {
  Screen::size = {1000, 500};
  world_.Root().AddChild("manager").Add<GUIOrientationManager>();
  // The paths in layoutHandlerObjects start below the loaded root, so a cell names even its own
  // node by the full path. The inner layouter is no root: its area comes from the cell that lists
  // it and not from the window.
  Node& screen = Load(R"({"name": "screen", "components": [{"type": "GUILayouter"}], "children": [
    {"name": "left", "components": [{"type": "GUILayoutCell", "cellType": "RelativeFixedSize", "sizeValue": 0.4, "cellContentAnchor": "Top", "layoutHandlerObjects": ["left/picture"]}],
     "children": [{"name": "picture", "components": [{"type": "SpriteRenderer", "texture": "art/coin.svg", "size": [100, 50]}, {"type": "GUIMesh"}]}]},
    {"name": "right", "components": [{"type": "GUILayoutCell", "cellType": "Flexible", "sizeValue": 1, "cellContentAnchor": "Bottom", "layoutHandlerObjects": ["right/column"]}],
     "children": [{"name": "column", "components": [{"type": "GUILayouter", "layouterType": "Vertical", "isRootLayouter": false}], "children": [
       {"name": "foot", "components": [{"type": "GUILayoutCell", "sizeValue": 80, "layoutHandlerObjects": ["right/column/foot", "right/column/foot/half"]}, {"type": "BoxCollider"}, {"type": "GUICellColliderSetter", "sizeMultiplier": 2}],
        "children": [{"name": "half", "components": [{"type": "BoxCollider"}, {"type": "ColliderResizer", "xCoof": 0.5}]}]}]}]},
    {"name": "empty", "components": [{"type": "GUILayoutCell", "layoutHandlerObjects": ["empty"]}]}]})");
  Node &picture = *screen.Find("left/picture"), &foot = *screen.Find("right/column/foot");
  // The picture of 100 by 50 could grow 4 times in width and 10 times in height. The smaller
  // factor is taken, so that it fits.
  EXPECT_EQ(picture.Scale(), Vec2(4, 4));  // 400 wide, 500 high
  // Anchored at the top, which is half of 500 above the middle of the cell.
  EXPECT_EQ(picture.Position(), Vec2(0, 250));
  // The right cell runs from 400 to 1000, so its middle is 700. The foot is 80 high and stands on
  // the lower edge at -250, so its middle is at -210.
  EXPECT_EQ(foot.WorldPosition(), Vec2(700, -210));
  // The cell is 600 by 80, and the multiplier doubles both. The node inside takes half the width
  // and the full height.
  EXPECT_EQ(foot.Get<BoxCollider>()->Size(), Vec2(1200, 160));
  EXPECT_EQ(foot.Find("half")->Get<BoxCollider>()->Size(), Vec2(300, 80));
  // A cell whose handlers can't be found marks this in the name of its node, besides logging it.
  EXPECT_TRUE(screen.Find("empty(NOT_FOUND_HANDLERS)"));
  EXPECT_TRUE(told_.ends_with("no handlers found in GUILayoutCell references, gameObject name = empty")) << told_;

  Resize({500, 1000});
  EXPECT_EQ(picture.Scale(), Vec2(2, 2));
  // Now the right cell runs from 200 to 500, and the lower edge is at -500.
  EXPECT_EQ(foot.WorldPosition(), Vec2(350, -460));
}

TEST_F(LayoutTest, ALayouterForOneOrientationIsSeenOnlyThen) {
  Screen::size = {1000, 500};
  world_.Root().AddChild("manager").Add<GUIOrientationManager>();
  Node& upright = Load(R"({"name": "upright", "components": [{"type": "GUILayouter", "rotationType": "Portrait"}],
    "children": [{"name": "cell", "components": [{"type": "GUILayoutCell", "cellType": "Flexible", "sizeValue": 1}]}]})");
  EXPECT_FALSE(upright.IsActive());
  // The node must hear of the new size although it is inactive, and its cells are laid out at once
  // for that size.
  Resize({600, 1200});
  EXPECT_TRUE(upright.IsActive());
  EXPECT_EQ(upright.Find("cell")->Get<GUILayoutCell>()->ReceivedRect().Size(), Vec2(600, 1200));
  Resize({1200, 600});
  EXPECT_FALSE(upright.IsActive());
}

// One test: the factors are kept for as long as the program runs.
TEST_F(LayoutTest, SizesFollowTheScreen) {
  using enum SizeFactor;
  Screen::size = {1280, 720};
  world_.Root().AddChild("manager").Add<GUIOrientationManager>();
  // Width gives about 1.127 and height 1.125. They are close, but far enough apart for the
  // comparisons below to tell which one was used.
  const float width = 1280.f / 1136, height = 720.f / 640;  // the base lies on its side now
  EXPECT_FLOAT_EQ(SizeHelper::Factor(), height / width);
  // Turning the screen does not change the factors: those below are still the ones of the first
  // size.
  Resize({720, 1280});
  const std::vector<std::pair<SizeFactor, Vec2>> factors{{One, {1, 1}},
                                                         {SizeFactor::MaxFactor, {width, width}},
                                                         {SizeFactor::MinFactor, {height, height}},
                                                         {TwoFactor, {width, height}},
                                                         {SizeFactor::HeightFactor, {height, height}},
                                                         {SizeFactor::WidthFactor, {width, width}},
                                                         {MirrorTwoFactor, {height, width}},
                                                         {OnlyWidhtFactor, {width, 1}},
                                                         {OnlyHeightFactor, {1, height}}};
  for (const auto& [kind, factor] : factors)
    EXPECT_EQ(SizeHelper::RecalculateByFactor(kind, {100, 10}), Vec2(100, 10) * factor) << NameOf(kind);
  // Fitting does use the present screen: 360 is half of its 720, and the height is left alone.
  EXPECT_EQ(SizeHelper::RecalculateByFit(Fit::Width, true, {1, 2}), Vec2(360, 2));

  using enum RoundFloatEnum;
  EXPECT_EQ(SizeHelper::RoundFloat(2.345f, RoundTo2DiginAfterPoint), 2.35f);
  // Halves are rounded away from zero on both sides, so 2.5 below becomes 3.
  EXPECT_EQ(SizeHelper::RoundFloat(-2.345f, RoundTo2DiginAfterPoint), -2.35f);
  EXPECT_EQ(SizeHelper::RoundFloat(2.5f, RoundToInteger), 3);
  EXPECT_EQ(SizeHelper::RoundFloat(2.345f, DontRoundFloat), 2.345f);

  Node& node = Load(R"({"name": "sign", "position": [80, 160], "components": [
    {"type": "BoxCollider", "size": [80, 80], "offset": [8, 0]},
    {"type": "ScaleSetter", "destroyAfterInit": true, "roundFloatPreference": "RoundTo1DiginAfterPoint"},
    {"type": "ColliderSetter", "colliderFitType": "Height"}]})");
  // The smaller factor, 1.125, is used for both axes: 80 becomes 90 and 160 becomes 180.
  EXPECT_EQ(node.Position(), Vec2(90, 180));
  // 1.125 rounded to one digit.
  EXPECT_EQ(node.Scale(), Vec2(1.1f, 1.1f));
  // The width grows from 80 to 90 by the factor, while the height is fitted to the screen's 1280.
  EXPECT_EQ(node.Get<BoxCollider>()->Size(), Vec2(90, 1280));
  EXPECT_EQ(node.Get<BoxCollider>()->offset, Vec2(9, 0));
  EXPECT_FALSE(node.Get<ScaleSetter>());
  node.Add<PositionSetter>().Init();  // once only
  // One more factor on top of the 90 and 180 from before. Applied twice, it would give about
  // 113.9, which is what ForceInit brings about.
  EXPECT_EQ(node.Position(), Vec2(101.25f, 202.5f));
  node.Get<PositionSetter>()->ForceInit();
  EXPECT_GT(node.Position().x, 110);

  auto& camera = node.Add<Camera>([](Camera& c) { c.size = 640; });
  auto& grid = node.Add<Grid>();
  auto& particles = node.Add<ParticleEmitter>([](ParticleEmitter& p) { p.size = {8, 16}; });
  SizeHelper::RecalculateFOV(camera, SizeFactor::HeightFactor, DontRoundFloat);
  SizeHelper::RecalculateGrid(grid, TwoFactor, RoundToInteger);
  SizeHelper::RecalculateSizeParticleSystem(particles, SizeFactor::MinFactor, DontRoundFloat);
  // 640 times 1.125. The particle sizes 8 and 16 grow by the same factor to 9 and 18.
  EXPECT_EQ(camera.size, 720);
  EXPECT_EQ(Vec2(grid.cellWidth, grid.cellHeight), Vec2(225, 225));
  EXPECT_EQ(Vec2(particles.size.from, particles.size.to), Vec2(9, 18));
}

TEST_F(LayoutTest, AGridSetsItsChildrenInLines) {
  Node& node =
      Load(R"({"name": "grid", "components": [{"type": "Grid", "maxPerLine": 2, "cellWidth": 10, "cellHeight": 20}],
    "children": [{"name": "c"}, {"name": "a"}, {"name": "b"}]})");
  auto& grid = *node.Get<Grid>();
  const auto places = [&] {
    std::string text;
    // Rounding to whole numbers also keeps a negative zero from being written as -0.
    for (const Node& child : node.Children())
      text += fmt::format("{}({}, {}) ", child.name, std::lround(child.Position().x), std::lround(child.Position().y));
    return text;
  };
  // Two fit in a line, so the third starts a new one, 20 lower. Unsorted, the children keep the
  // order of the tree.
  EXPECT_EQ(places(), "c(0, 0) a(10, 0) b(0, -20) ");
  int ended = 0;
  const auto heard = grid.OnRepositionEnded.Subscribe([&] { ++ended; });
  grid.arrangement = GridArrangement::Vertical;
  // Sorting goes by name and affects the places, not the order of the children. Filled column by
  // column, a and b take the first column, c and d the second.
  grid.sorted = grid.repositionNow = true;
  Node& late = world_.Root().AddChild("d");
  grid.Add(late);
  world_.Step();
  // The second step shows that the request was used up: repositioning ended once, not twice.
  world_.Step();
  EXPECT_EQ(places(), "c(10, 0) a(0, 0) b(0, -20) d(10, -20) ");
  EXPECT_EQ(ended, 1);
  grid.Remove(late);
  EXPECT_EQ(late.Parent(), &world_.Root());
}

TEST_F(LayoutTest, ACanvasCanHaveAScaleForEachShapeOfTheWindow) {
  struct Case {
    Vec2 screen, design;
    float expected;  // pixels for a unit
  };
  // The design is first fitted into the screen, then multiplied by the factor for its shape: 1600
  // by 900 fits 900 by 1600 at 0.5625, times 4 gives 2.25. Between upright and square the factor
  // is blended: 1250 lies midway between 900 and 1600, so it is midway between 1 and 2.
  const std::vector<Case> cases{{{1600, 900}, {900, 1600}, 4 * 900.f / 1600},  // wide
                                {{900, 1600}, {900, 1600}, 1},                 // upright
                                {{1250, 1600}, {900, 1600}, 1.5f},             // half way to square
                                {{800, 800}, {800, 800}, 2},                   // a square design
                                {{1600, 800}, {800, 800}, 4},
                                {{400, 800}, {800, 800}, 0.5f}};
  for (const Case& c : cases) {
    // Set before loading, so that the canvas starts with the size of this case.
    Screen::size = c.screen;
    Node& canvas = Load(R"({"name": "canvas", "components": [{"type": "Canvas"}],
      "children": [{"name": "all", "components": [{"type": "UiRect"}]}]})");
    Node& all = *canvas.Find("all");
    all.Add<CanvasScaleFactorAdapter>([&](CanvasScaleFactorAdapter& adapter) {
      adapter.targetSize = c.design;
      adapter.squareScaleFactor = 2;
      adapter.horizontalScaleFactor = 4;
    });
    const Affine view = canvas.Get<Canvas>()->View() * Affine::Of(all.WorldPose());
    // The difference of two mapped points drops the offset and leaves the pixels for one unit.
    EXPECT_NEAR((view * Vec2{1, 0} - view * Vec2{}).x, c.expected, 1e-4) << c.screen.x << " " << c.design.x;
    const Vec2 corner = view * all.Get<UiRect>()->Local().max;
    // Whatever the scale, the rect must still reach the far corner of the screen.
    EXPECT_NEAR(Distance(corner, c.screen), 0, 0.01);
  }
}

TEST_F(LayoutTest, TheSafeAreaIsKeptButForExcludedSides) {
  using enum SafeAreaPosition;
  Screen::size = {1000, 500};
  SafeAreaCache::SetSafeArea(Rect{{100, 50}, {950, 500}});
  // Anchors are the area's edges divided by the screen size: 100 and 950 of 1000 give 0.1 and
  // 0.95, 50 of 500 gives 0.1. An excluded side goes to the edge of the screen instead, 0 or 1.
  const std::vector<std::pair<SafeAreaPosition, Anchor>> cases{{None, {{0.1f, 0.1f}, {0.95f, 1}}},
                                                               {Bottom, {{0.1f, 0}, {0.95f, 1}}},
                                                               {Left | Right, {{0, 0.1f}, {1, 1}}},
                                                               {All, {{0, 0}, {1, 1}}}};
  for (const auto& [excluded, expected] : cases) {
    Node& node = world_.Root().AddChild("panel");
    node.Add<UiRect>();
    node.Add<SafeAreaAdapter>([e = excluded](SafeAreaAdapter& adapter) { adapter._excludeSafeAreaPosition = e; });
    EXPECT_EQ(node.Get<UiRect>()->anchor, expected) << NameOf(excluded);
  }
  // An empty area stands for the whole screen. It also removes the area set above, which would
  // otherwise stay for later tests.
  SafeAreaCache::SetSafeArea({});
  EXPECT_EQ(SafeAreaCache::SafeArea(), Rect({}, Screen::size));
}

TEST_F(LayoutTest, AFittedGroupGrowsOnlyAsFarAsItsParent) {
  Node& canvas = Load(R"({"name": "canvas", "components": [{"type": "Canvas"}], "children": [
    {"name": "panel", "components": [{"type": "UiRect", "size": [500, 300]}], "children": [
      {"name": "list", "components": [{"type": "UiRect"},
        {"type": "ContentSizeFitterWithParent", "fit": true, "parentRect": "panel", "parentPadding": [40, 20]}],
       "children": [{"name": "item", "components": [{"type": "UiRect", "size": [200, 100]}]}]}]}]})");
  const auto& list = *canvas.Find("panel/list")->Get<UiRect>();
  // While there is room, the list is as large as its item.
  EXPECT_EQ(list.size, Vec2(200, 100));
  canvas.Find("panel/list/item")->Get<UiRect>()->size = {900, 100};
  world_.Step();
  // The item wants 900, but the panel's 500 less the padding of 40 leaves 460. The padding is
  // subtracted once and not for each side. The height of 100 is below the limit of 280 and stays.
  EXPECT_EQ(list.size, Vec2(460, 100));
}
}  // namespace
