#pragma once
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

// A world with one canvas on the screen, and a finger.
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
