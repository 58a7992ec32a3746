#pragma once
#include <cstdlib>

#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/render/display.h"

// Draws without a window, in a quarter of the design's size.
inline Pixels Drawn(const std::function<void(Painter&)>& draw, Color background = {0.66f, 0.88f, 0.96f, 1},
                    Vec2 size = {568, 320}) {
  Screen::size = size;
  Display display({.width = static_cast<int>(size.x), .height = static_cast<int>(size.y), .headless = true});
  display.Draw(background, draw);
  auto pixels = display.Read();
  display.Present();
  return pixels;
}

// Compares with tests/fixtures/pictures/NAME.png. KEEP_PICTURES=1 writes it instead: then look at it.
inline void ExpectPicture(const Pixels& pixels, const std::string& name) {
  const auto file = std::filesystem::path("tests/fixtures/pictures") / (name + ".png");
  if (std::getenv("KEEP_PICTURES")) pixels.SavePng(file);
  const auto [largest, mean] = Compare(pixels, Pixels::LoadPng(Files::Read(file)));
  EXPECT_LT(mean, 1.0) << name;
  if (mean >= 1.0) pixels.SavePng(std::filesystem::temp_directory_path() / (name + ".png"));
}
