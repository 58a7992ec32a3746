/*
 * Holds the penguin of a running game at chosen heights and checks the theme: a short visit high
 * up changes nothing, a longer one brings the space theme, and lower down the main theme returns.
 */
#include "core/audio/audio_manager.h"
#include "tests/support/whole_game.h"

namespace {
class FlightMusicTest : public WholeGame {};

TEST_F(FlightMusicTest, ChangesAmongTheStarsAndBack) {
  Open();
  Kick();
  const auto plays = [](const char* key) { return AudioManager::Instance()->IsPlaying(key); };
  EXPECT_TRUE(plays("main_theme"));
  const auto lift = [&](float height, double seconds) {
    for (int step = 0; step < seconds * 60; ++step) {
      // Repeated before each step, since the flight would carry him off the height; his own x is
      // kept.
      Penguin().GetNode().SetWorldPosition({Penguin().GetNode().WorldPosition().x, height});
      world_.Step();
    }
  };
  lift(4000, 0.5);
  EXPECT_TRUE(plays("main_theme")) << "a short visit";
  lift(4000, 1);
  EXPECT_TRUE(plays("space_theme") && !plays("main_theme"));
  lift(1500, 1.5);
  EXPECT_TRUE(plays("main_theme"));
}
}  // namespace
