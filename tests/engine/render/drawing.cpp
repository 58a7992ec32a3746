/*
 * Checks drawing from the SVG file up to the pixels of a window. The first tests read SVG text,
 * look up its parts and rasterise one of them; the next build small worlds, let a camera draw them
 * and hand the result to ExpectPicture under a name. MiddleTest draws whole frames on a headless
 * Display and judges each by its central pixel, so what it draws has to cover or miss the middle.
 */
#include "engine/render/drawing.h"

#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "tests/engine/render/picture.h"

TEST(Drawing, KnowsItsPartsAndWhereTheyAre) {
  const Drawing drawing(R"(<svg xmlns="http://www.w3.org/2000/svg" width="80" height="40" viewBox="-10 -20 80 40">
    <g id="body" data-pivot="5 7"><rect x="0" y="0" width="20" height="10" fill="#FF0000"/></g>
    <g id="hat" data-pivot="1 2" data-parent="body"><rect x="0" y="-16" width="8" height="8" fill="#0000FF"/></g></svg>)");
  // SVG counts y downwards and the game upwards, so heights change their sign: the pivot "5 7" is
  // read as (5, -7), and the hat's rectangle from -16 to -8 lies between 8 and 16.
  EXPECT_EQ(drawing.Area(), (Rect{{-10, -20}, {70, 20}}));
  ASSERT_EQ(drawing.Parts().size(), 2u);
  EXPECT_TRUE(drawing.Parts()[1].parent == "body" && drawing.Parts()[0].pivot == Vec2(5, -7));
  const auto visible = drawing.VisibleArea(drawing.Find("hat"));
  ASSERT_TRUE(visible);
  // (0, -5) lies in the body's rectangle: the area of a part must not take in its parent's.
  EXPECT_TRUE(visible->Contains({0, 16}) && visible->Contains({8, 8}) && !visible->Contains({0, -5}));
  // Eight units at two pixels each give 16 pixels, and (8, 8) is the middle of the hat.
  const auto pixels = drawing.Rasterise(drawing.Find("hat"), {{0, 8}, {8, 16}}, 2);
  EXPECT_EQ(pixels.width, 16);
  EXPECT_EQ(pixels.At(8, 8), 0xFFFF0000);  // blue, in the bytes' order
  EXPECT_THROW(Drawing("<html/>"), std::runtime_error);
}

TEST(Drawing, MayBeSavedAgainByAnEditor) {
  // The literal needs its own delimiter, since the text contains a bracket followed by a quote, in
  // url(#red), which would end a plain one. The comment before the root also mentions an svg tag,
  // which must not be taken for the real one. There is no height, the viewBox has commas and
  // single quotes, and attributes stand on lines of their own.
  const Drawing drawing(R"svg(<?xml version="1.0" encoding="UTF-8" standalone="no"?>
<!-- <svg> by an editor -->
<svg
   width="80"
   viewBox='-10,-20 80,40'
   xmlns:editor="http://editor.example/"
   xmlns="http://www.w3.org/2000/svg">
  <editor:view id="view" />
  <defs
     id="defs1"><linearGradient id="red"><stop offset="0" stop-color="#FF0000"/>
    <stop offset="1" stop-color="#FF0000"/></linearGradient></defs>
  <g
     editor:label="Hat &gt; all"
     data-pivot="1 2"
     id="hat"><g id="inner"><rect x="0" y="-16" width="8" height="4" fill="#0000FF"/></g>
    <rect x="0" y="-12" width="8" height="4" fill="url(#red)"/></g>
</svg>)svg");
  EXPECT_EQ(drawing.Area(), (Rect{{-10, -20}, {70, 20}}));
  // Only hat counts as a part, although inner, view, defs1 and red have an id as well.
  ASSERT_EQ(drawing.Parts().size(), 1u);
  EXPECT_EQ(drawing.Parts()[0].pivot, Vec2(1, -2));
  const auto pixels = drawing.Rasterise(drawing.Find("hat"), {{0, 8}, {8, 16}}, 2);
  // Row 4 is two units below the top, in the blue upper half; row 12 is six below, in the half
  // filled by a gradient that is defined outside the part.
  EXPECT_EQ(pixels.At(8, 4), 0xFFFF0000);
  EXPECT_EQ(pixels.At(8, 12), 0xFF0000FF);
}

TEST(Camera, ShowsTheWorldWithItsNeighboursInOrder) {
  Services services;
  World world(services);
  auto& camera = world.Root().AddChild("camera").Add<Camera>();
  camera.GetNode().SetPosition({100, 640});
  const auto add = [&](const char* art, Vec2 position, int order) -> Node& {
    Node& node = world.Root().AddChild(art);
    node.SetPosition(position);
    node.Add<SpriteRenderer>([&](SpriteRenderer& s) {
      s.texture = Asset<Texture>(std::string("art/") + art);
      s.order = order;
    });
    return node;
  };
  add("penguin.svg", {100, 700}, 2);
  // The negative width mirrors the tree.
  add("fir.svg", {250, 640}, 1).SetScale({-1.5f, 1.5f});
  add("coin.svg", {-600, 900}, 0).SetAngle(45);
  add("bear.svg", {9000, 0}, 0);
  const auto picture = Drawn([&](Painter& painter) {
    camera.Draw(painter);
    // Of the rectangle filled next, only what lies within the clip is left: x from -500 to -400
    // and y from 100 to 300.
    painter.PushClip({{-500, 100}, {-400, 400}});
    painter.Fill({{-900, 0}, {-400, 300}}, {1, 0, 0, 0.5f});
    painter.PopClip();
  });
  ExpectPicture(picture, "camera");
  // Column 284 shows the camera's own x, which is 100.
  EXPECT_NEAR(camera.ScreenToWorld({284, 160}).x, 100, 0.01);
  const Vec2 there = camera.WorldToScreen(camera.ScreenToWorld({17, 33}));
  EXPECT_NEAR(there.x, 17, 0.01);
  EXPECT_NEAR(there.y, 33, 0.01);
}

TEST(SpriteRenderer, FillsItsSizeInEachMode) {
  Services services;
  World world(services);
  auto& camera = world.Root().AddChild("camera").Add<Camera>();
  const auto add = [&](const char* art, Vec2 position) -> SpriteRenderer& {
    Node& node = world.Root().AddChild(art);
    node.SetPosition(position);
    auto& sprite = node.Add<SpriteRenderer>();
    sprite.texture = Asset<Texture>(art);
    return sprite;
  };
  auto& sliced = add("art/panel.svg", {-700, 200});
  sliced.mode = SpriteMode::Sliced;
  sliced.corner = 56;
  sliced.size = {700, 300};
  sliced.GetNode().SetAngle(10);
  auto& tiled = add("art/coin.svg", {500, 250});
  tiled.mode = SpriteMode::Tiled;
  tiled.size = {420, 300};  // three and a half, two and a half
  tiled.GetNode().SetAngle(-10);
  add("art/penguin.svg", {-300, -300}).isFlipped = true;
  auto& pinned = add("art/seal.svg", {200, -600});
  // With the pivot at zero, the node's position is the corner with the lowest x and y, and the
  // sprite reaches from there to (200 + 600, -600 + 300), as the bounds below confirm.
  pinned.pivot = {0, 0};
  pinned.size = {600, 300};
  pinned.color = {1, 0.6f, 0.6f, 0.7f};
  ExpectPicture(Drawn([&](Painter& painter) { camera.Draw(painter); }), "sprites");
  EXPECT_EQ(pinned.Bounds(), (Rect{{200, -600}, {800, -300}}));
}

// The colour in the middle of a small window that this fills.
class MiddleTest : public testing::Test {
 protected:
  MiddleTest() { Screen::size = {64, 64}; }
  std::uint32_t Middle(const std::function<void(Painter&)>& draw) {
    display_.Draw({0, 0, 0, 1}, draw);
    // Read before Present, because a back buffer need not keep its content after it has been
    // shown.
    const auto pixels = display_.Read();
    display_.Present();
    return pixels.At(pixels.width / 2, pixels.height / 2);
  }
  std::uint32_t Middle(const Texture& texture) {
    // Sixteen pixels stretched by four fill the 64 of the window, so the middle is covered.
    return Middle([&](Painter& painter) { painter.Picture(texture, Affine::Stretch({4, 4}) * Affine::Move({0, 16})); });
  }
  static Pixels Plain(std::uint32_t color) {
    Pixels pixels(16, 16);
    std::ranges::fill(pixels.data, color);
    return pixels;
  }
  Display display_{{.width = 64, .height = 64, .headless = true}};
};
constexpr std::uint32_t kBlack = 0xFF000000, kRed = 0xFF0000FF, kGreen = 0xFF00FF00;

TEST_F(MiddleTest, ShowsTexturesAsTheyComeAndGo) {
  auto texture = std::make_unique<Texture>(Plain(kRed));
  EXPECT_EQ(Middle(*texture), kRed);
  // The old texture goes before the new one is made, which may then get the same address; red
  // below would mean that something was remembered for the old one.
  texture.reset();
  texture = std::make_unique<Texture>(Plain(kGreen));
  EXPECT_EQ(Middle(*texture), kGreen);
  EXPECT_EQ(Middle([&](Painter& painter) {
              // The temporary is destroyed when this statement ends, before the frame is finished,
              // and yet its pixels must reach the screen.
              painter.Picture(Texture(Plain(kRed)), Affine::Stretch({4, 4}) * Affine::Move({0, 16}));
            }),
            kRed);  // made and gone within the frame
}

TEST_F(MiddleTest, DrawsNothingWhereNestedClipsDoNotMeet) {
  const auto clipped = [&](const Rect& inner) {
    return Middle([&](Painter& painter) {
      painter.PushClip({{0, 0}, {40, 64}});
      painter.PushClip(inner);
      painter.Fill({{0, 0}, {64, 64}}, {1, 0, 0, 1});
      painter.PopClip();
      painter.PopClip();
    });
  };
  // The clips share x from 20 to 40, which holds the middle at 32. The next one has no width and
  // the last lies beyond 40: both must hide everything, and not count as no clip at all.
  EXPECT_EQ(clipped({{20, 20}, {50, 50}}), kRed);
  EXPECT_EQ(clipped({{32, 31}, {32, 64}}), kBlack);
  EXPECT_EQ(clipped({{50, 0}, {64, 64}}), kBlack);
}

TEST_F(MiddleTest, KeepsDrawingWhileTheResolutionChanges) {
  const Texture texture(Plain(kGreen));
  for (const float size : {64, 2000, 300}) {
    Screen::size = {size, size};
    // The window itself stays at 64 pixels. Each frame is checked, the first after a change
    // included, so a texture may not vanish even briefly while it is made for the new size.
    for (int frame = 0; frame < 20; ++frame) EXPECT_EQ(Middle(texture), kGreen);
  }
}
