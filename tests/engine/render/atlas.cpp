/*
 * Checks where the atlas puts textures, and when it gives their room back. Prepare stands for the
 * start of a frame, and the tests call it in loops to let time pass; Find tells the page and
 * corner of a texture. Nothing is compared by its look: a place or page that stays the same shows
 * that room was kept or used again. The font tests do likewise with the atlasIndex of a letter's
 * texture.
 */
#include "engine/render/atlas.h"

#include "engine/platform/input.h"
#include "engine/ui/font.h"

namespace {
class AtlasTest : public testing::Test {
 protected:
  // Declared before the renderer, which draws into it, and so freed after it; the atlas goes
  // before both.
  std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface_{
      SDL_CreateRGBSurfaceWithFormat(0, 64, 64, 32, SDL_PIXELFORMAT_RGBA32), &SDL_FreeSurface};
  std::unique_ptr<SDL_Renderer, decltype(&SDL_DestroyRenderer)> renderer_{SDL_CreateSoftwareRenderer(surface_.get()),
                                                                          &SDL_DestroyRenderer};
  Atlas atlas_{*renderer_};
};
}  // namespace

// A player drags the window's edge, and letters are made for each size: none may stay for ever.
TEST_F(AtlasTest, MakesRoomAgainAfterEachSize) {
  std::vector<Vec2> places;
  for (const float ratio : {0.5f, 0.6f, 1.1f, 1.2f, 1.3f}) {
    // Gone at the end of each round, so that the next size can take over its place.
    const Texture letter(Pixels(100, 100));
    for (int frame = 0; frame < 20; ++frame) atlas_.Prepare(ratio);
    places.push_back(atlas_.Find(letter, 1)->corner);
  }
  for (const Vec2 place : places) EXPECT_EQ(place, places.front());
}

// Nor may those that a text needed once.
TEST_F(AtlasTest, TheRoomOfWhatIsGoneIsUsedAgain) {
  const auto placeOf = [&](const Texture& texture) { return atlas_.Find(texture, 1)->corner; };
  atlas_.Prepare(1);
  const Texture before(Pixels(100, 100));
  auto gone = std::make_unique<Texture>(Pixels(100, 100));
  const Texture after(Pixels(100, 100));
  // Braces evaluate from left to right, so the three are placed in this order and the one that
  // goes leaves a gap between two that stay.
  const std::array places{placeOf(before), placeOf(*gone), placeOf(after)};
  gone.reset();
  for (int frame = 0; frame < 1000; ++frame) atlas_.Prepare(1);
  // The gap is 100 wide: next fits exactly, while wide is one pixel too large and must go to the
  // right of after, with last behind it.
  const Texture wide(Pixels(101, 100)), next(Pixels(100, 100)), last(Pixels(100, 100));
  EXPECT_EQ(placeOf(next), places[1]);
  EXPECT_GT(placeOf(wide).x, places[2].x);
  EXPECT_GT(placeOf(last).x, placeOf(wide).x);
  EXPECT_EQ(placeOf(before), places[0]);
  EXPECT_EQ(placeOf(after), places[2]);
}

TEST_F(AtlasTest, LargePicturesTakeRoomOnlyWhileTheyAreDrawn) {
  const Texture scenery(Pixels(500, 300)), letter(Pixels(20, 20));
  int mark = 0;
  // Answers whether its page is still the one that was marked.
  const auto keepsPage = [&](const Texture& texture, int restingFrames) {
    atlas_.Prepare(1);
    // A new SDL texture has no user data, so a mark that is still there proves that the page was
    // not made anew.
    SDL_SetTextureUserData(atlas_.Find(texture, 1)->page, &mark);
    for (int frame = 0; frame < restingFrames; ++frame) atlas_.Prepare(1);
    return SDL_GetTextureUserData(atlas_.Find(texture, 1)->page) == &mark;
  };
  for (int second = 0; second < 10; ++second) EXPECT_TRUE(keepsPage(scenery, 60));
  EXPECT_FALSE(keepsPage(scenery, 600));
  EXPECT_TRUE(keepsPage(letter, 600));
}

// The first frame waits for what it shows alone; the rest comes from the background, or when it is shown.
TEST_F(AtlasTest, AsksWhichPicturesAFrameNeeds) {
  const Texture shown("art/coin.svg"), later("art/gem.svg");
  int asked = 0;
  const auto draw = [&] {
    ++asked;
    EXPECT_EQ(atlas_.Find(shown, 1), nullptr);
  };
  // Prepare runs draw to learn what the frame looks for. Find has nothing to give during that run,
  // but the picture is there once Prepare returns.
  atlas_.Prepare(1, draw);
  EXPECT_NE(atlas_.Find(shown, 1), nullptr);
  EXPECT_NE(atlas_.Find(later, 1), nullptr);
  const Texture letter(Pixels(20, 20));  // quickly made: no reason to ask
  atlas_.Prepare(1, draw);
  EXPECT_EQ(asked, 1);
}

TEST(PackedPixels, ComeBackAsTheyWere) {
  Pixels pixels(300, 200);
  // 60,000 different values, so that a pixel lost or moved in packing would show.
  std::iota(pixels.data.begin(), pixels.data.end(), 0xFF000000);
  const Pixels again = PackedPixels(pixels).Unpack();
  EXPECT_EQ(again.width, 300);
  EXPECT_EQ(again.data, pixels.data);
}

TEST(Font, KeepsTheLettersThatAreStillDrawn) {
  Font& font = *Asset<Font>("fonts/Dosis-ExtraBold.otf");
  const auto letter = [&](char32_t code, float size) { return font.Picture(code, size, 0, 0).texture->atlasIndex; };
  const int drawn = letter('A', 20), once = letter('B', 20);
  // 69 sizes of 26 letters make 1,794 pictures. 'A' is asked for after each size and keeps its
  // index, while 'B' rests throughout and comes back under another.
  for (int size = 21; size < 90; ++size) {  // as in a text that grows
    for (char32_t code = 'a'; code <= 'z'; ++code) letter(code, static_cast<float>(size));
    EXPECT_EQ(letter('A', 20), drawn);
  }
  EXPECT_NE(letter('B', 20), once);
}

TEST(Atlas, LettersOutliveAWindowThatOnlyWidens) {
  Screen::size = {1280, 720};
  Screen::resized.Raise(Screen::size);
  Font& font = *Asset<Font>("fonts/Dosis-ExtraBold.otf");
  // Raised again now that the font is loaded, so that 720 is the last height announced before the
  // first letter is made.
  Screen::resized.Raise(Screen::size);
  const auto letter = [&] { return font.Picture('A', 40, 0, 0).texture->atlasIndex; };
  const int first = letter();
  Screen::size = {1400, 720};
  Screen::resized.Raise(Screen::size);
  EXPECT_EQ(letter(), first);
  // Only now does the height change, and with it the letter has to be made anew.
  Screen::size = {1400, 800};
  Screen::resized.Raise(Screen::size);
  EXPECT_NE(letter(), first);
}
