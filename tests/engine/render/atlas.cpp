#include "engine/render/atlas.h"

#include "engine/platform/input.h"
#include "engine/ui/font.h"

// A player drags the window's edge, and letters are made for each size: none may stay for ever.
TEST(Atlas, MakesRoomAgainAfterEachSize) {
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      SDL_CreateRGBSurfaceWithFormat(0, 64, 64, 32, SDL_PIXELFORMAT_RGBA32), &SDL_FreeSurface);
  const std::unique_ptr<SDL_Renderer, decltype(&SDL_DestroyRenderer)> renderer(
      SDL_CreateSoftwareRenderer(surface.get()), &SDL_DestroyRenderer);
  Atlas atlas(*renderer);
  std::vector<Vec2> places;
  for (const float ratio : {0.5f, 0.6f, 1.1f, 1.2f, 1.3f}) {
    const Texture letter(Pixels(500, 500));
    for (int frame = 0; frame < 20; ++frame) atlas.Prepare(ratio);
    places.push_back(atlas.Find(letter, 1)->corner);
  }
  for (const Vec2 place : places) EXPECT_EQ(place, places.front());
}

TEST(Atlas, LettersOutliveAWindowThatOnlyWidens) {
  Screen::size = {1280, 720};
  Screen::resized.Raise(Screen::size);
  Font& font = *Asset<Font>("fonts/Dosis-ExtraBold.otf");
  Screen::resized.Raise(Screen::size);
  const auto letter = [&] { return font.Picture('A', 40, 0, 0).texture->atlasIndex; };
  const int first = letter();
  Screen::size = {1400, 720};
  Screen::resized.Raise(Screen::size);
  EXPECT_EQ(letter(), first);
  Screen::size = {1400, 800};
  Screen::resized.Raise(Screen::size);
  EXPECT_NE(letter(), first);
}
