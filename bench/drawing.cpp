/*
 * Two benchmark cases draw to a headless 1280 by 720 display. The first builds a layered scene
 * once, then times a camera that slides sideways over it, drawing and presenting a frame per
 * iteration. The second asks for the SVG textures up front and times opening a display and
 * presenting an empty frame. Both set Screen::size before they touch scene or art.
 */
#include <benchmark/benchmark.h>

#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/display.h"
#include "engine/render/drawing.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

namespace {
constexpr Vec2 kWindow{1280, 720};

SpriteRenderer& Add(Node& parent, const std::string& art, Vec2 position, int order) {
  Node& node = parent.AddChild(art);
  node.SetPosition(position);
  return node.Add<SpriteRenderer>([&](SpriteRenderer& sprite) {
    sprite.texture = Asset<Texture>("art/" + art);
    sprite.order = order;
  });
}

// The sky, three layers of scenery, things along the road, and the penguin in parts.
void BuildFlight(World& world, float zoom) {
  // The sky grows with the view: at zoom 0.5 its scale is 2.2 by 2 while camera.size doubles to
  // 1280, so it covers the same share of the picture.
  Add(world.Root(), "places/snow/sky.svg", {0, 440}, 0).GetNode().SetScale(Vec2{1.1f, 1} / zoom);
  const std::tuple<const char*, float> layers[] = {{"far", -70}, {"near", -70}, {"ground", -210}};
  for (int order = 1; const auto& [name, bottom] : layers) {
    for (const float x : {-2560.f, 0.f, 2560.f})
      Add(world.Root(), std::string("places/snow/") + name + ".svg", {x, bottom}, order).pivot = {0.5f, 0};
    ++order;
  }
  const char* things[] = {"fir.svg",  "coin.svg", "gem.svg",   "igloo.svg",
                          "seal.svg", "puff.svg", "spark.svg", "cloud.svg"};
  // Ten columns from x -1000 to 980 and four rows from y 50 to 710, with the art repeating every
  // eight. For i = 13 that is puff.svg at (-340, 270).
  for (int i = 0; i < 40; ++i)
    Add(world.Root(), things[i % 8], {static_cast<float>(i % 10) * 220 - 1000, 50 + static_cast<float>(i / 10) * 220},
        5);
  Node& penguin = world.Root().AddChild("penguin");
  for (const auto& part : Asset<Drawing>("art/penguin.svg")->Parts())
    Add(penguin, "penguin.svg#" + part.id, {0, 500}, 6);
}

void DrawFlight(benchmark::State& state) {
  Screen::size = kWindow;
  Services services;
  World world(services);
  auto& camera = world.Root().AddChild("camera").Add<Camera>();
  camera.GetNode().SetPosition({0, 440});
  const float zoom = static_cast<float>(state.range(0)) / 100;
  BuildFlight(world, zoom);
  Display display({.width = 1280, .height = 720, .headless = true});
  camera.size = 640 / zoom;
  const auto draw = [&] {
    display.Draw(camera.background, [&](Painter& painter) { camera.Draw(painter); });
    display.Present();
  };
  draw();  // makes the pixels
  float x = 0;
  for (auto _ : state) {
    camera.GetNode().SetPosition({x -= 0.7f, 440});
    // Going back after about 143 frames keeps the view over the same scenery however many
    // iterations run.
    if (x < -100) x = 0;
    draw();
  }
}
BENCHMARK(DrawFlight)
    ->ArgName("zoom%")
    ->Arg(100)
    ->Arg(50)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

void PrepareAllArt(benchmark::State& state) {
  Screen::size = kWindow;
  for (const auto& path : Files::ListAssets("art"))
    if (path.ends_with(".svg")) Asset<Texture>{path};
  for (auto _ : state) {
    Display display({.width = 1280, .height = 720, .headless = true});
    display.Draw({}, [](Painter&) {});
    display.Present();
  }
}
// The count is fixed at three, so the library doesn't search for one.
BENCHMARK(PrepareAllArt)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime()->Iterations(3);
}  // namespace

BENCHMARK_MAIN();
