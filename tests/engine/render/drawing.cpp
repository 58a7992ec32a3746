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
  EXPECT_EQ(drawing.Area(), (Rect{{-10, -20}, {70, 20}}));
  ASSERT_EQ(drawing.Parts().size(), 2u);
  EXPECT_TRUE(drawing.Parts()[1].parent == "body" && drawing.Parts()[0].pivot == Vec2(5, -7));
  const auto visible = drawing.VisibleArea(drawing.Find("hat"));
  ASSERT_TRUE(visible);
  EXPECT_TRUE(visible->Contains({0, 16}) && visible->Contains({8, 8}) && !visible->Contains({0, -5}));
  const auto pixels = drawing.Rasterise(drawing.Find("hat"), {{0, 8}, {8, 16}}, 2);
  EXPECT_EQ(pixels.width, 16);
  EXPECT_EQ(pixels.At(8, 8), 0xFFFF0000);  // blue, in the bytes' order
  EXPECT_THROW(Drawing("<html/>"), std::runtime_error);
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
  add("fir.svg", {250, 640}, 1).SetScale({-1.5f, 1.5f});
  add("coin.svg", {-600, 900}, 0).SetAngle(45);
  add("bear.svg", {9000, 0}, 0);
  const auto picture = Drawn([&](Painter& painter) {
    camera.Draw(painter);
    painter.PushClip({{-500, 100}, {-400, 400}});
    painter.Fill({{-900, 0}, {-400, 300}}, {1, 0, 0, 0.5f});
    painter.PopClip();
  });
  ExpectPicture(picture, "camera");
  EXPECT_NEAR(camera.ScreenToWorld({284, 160}).x, 100, 0.01);
  const Vec2 there = camera.WorldToScreen(camera.ScreenToWorld({17, 33}));
  EXPECT_NEAR(there.x, 17, 0.01);
  EXPECT_NEAR(there.y, 33, 0.01);
}
