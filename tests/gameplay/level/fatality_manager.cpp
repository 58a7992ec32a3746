/*
 * Tries out the choice of the scene that plays after a landing, with a single flyer in a bare
 * world instead of the whole game. A test builds a manager from JSON, lays the flyer down in some
 * pose with Lie and asks Next for the scene that follows. The manager remembers what it played
 * last, so the order of the throws made with one manager matters.
 */
#include "gameplay/level/fatality/fatality_manager.h"

#include "engine/math/random.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/camera/camera_controller.h"

namespace {
// All three scenes for every throw; the shark is preferred.
constexpr auto kManager = R"({ "name": "Scenes", "components": [{ "type": "FatalityManager", "fatalityChance": CHANCE,
  "recordFatalities": ["templates/scenes/fatality-twerk.json"],
  "nonRecordFatalities": ["templates/scenes/fatality-shark.json", "templates/scenes/fatality-twerk.json",
                          "templates/scenes/fatality-ninja.json"],
  "necessaryFatalitiesTypes": ["Shark"], "flyingCharacterFatalitySharkAnimationNames": ["dead", "nibbled"],
  "flyingCharacterNonFatalityTwerkAnimationNames": ["nibbled"] }] })";

class FatalityManagerTest : public testing::Test {
 protected:
  FatalityManager& Manager(const std::string& chance = "1") {
    // The text only becomes valid JSON when the placeholder is replaced by a number. Working on a
    // copy lets each test have its own chance.
    std::string text = kManager;
    text.replace(text.find("CHANCE"), 6, chance);
    return *world_.Instantiate(Template("manager", text)).Get<FatalityManager>();
  }
  void Lie(const char* clip) { flyer_.Animations().Body().Play(clip, true); }
  // The kind that plays after one more throw.
  FatalityType Next(FatalityManager& manager, bool isRecord = false) {
    // Stays None when no scene reports its start, and the manager's own answer has to agree with
    // that.
    FatalityType type = FatalityType::None;
    const auto listener = FatalityBase::OnFatalityStarted.Subscribe([&](FatalityType t) { type = t; });
    EXPECT_EQ(manager.StartFatality(flyer_, isRecord), type != FatalityType::None);
    if (type == FatalityType::Shark) Lie("dead");  // it went along with the shark
    // Four seconds at 60 steps a second for the scene to play, before it is stopped and the next
    // throw can follow.
    for (int i = 0; i < 240; ++i) world_.Step();
    manager.StopFatality();
    return type;
  }

  // The order of these members matters: the world is built on the services and the flyer lives in
  // the world, so each needs the one before it.
  Services services_;
  World world_{services_};
  FlyingCharacter& flyer_ =
      *world_.Instantiate(*Asset<Template>("templates/gameplay/flyer.json")).Get<FlyingCharacter>();
};

TEST_F(FatalityManagerTest, TheSharkComesWheneverItMayButNeverTwiceInARow) {
  FatalityManager& manager = Manager();
  for (int i = 0; i < 5; ++i) {
    Lie("dead");
    EXPECT_EQ(Next(manager), FatalityType::Shark);
    // The scene just played is left out, even though it is the preferred one; after this throw the
    // shark may come again.
    EXPECT_NE(Next(manager), FatalityType::Shark);
  }
}

TEST_F(FatalityManagerTest, ThePoseAndTheThrowDecideWhatMayPlay) {
  FatalityManager& manager = Manager();
  Lie("dead");
  // The list for records holds only the twerk, so the preferred shark is no candidate.
  EXPECT_EQ(Next(manager, true), FatalityType::Twerk);
  EXPECT_EQ(Next(manager, true), FatalityType::None);  // the only one had its turn
  Lie("nibbled");
  EXPECT_EQ(Next(manager), FatalityType::Shark);
  Lie("nibbled");
  // The shark has just been, and this pose is on the list that rules out the twerk, so nothing is
  // left.
  EXPECT_EQ(Next(manager), FatalityType::None);
}

TEST_F(FatalityManagerTest, TheGuestsShrinkWithTheBoardInANarrowerWindow) {
  FatalityManager& manager = Manager();
  Lie("dead");
  // Started directly, because Next would stop the scene before the window changes.
  ASSERT_TRUE(manager.StartFatality(flyer_, true));
  const Node& scene = world_.Root().GetInChildren<FatalityBase>()->GetNode();
  EXPECT_EQ(scene.Scale().x, 1);
  Screen::size = {900, 900};
  CameraController::ResolutionChanged.Raise(Screen::size);
  // The scale drops from 1 to about 0.563.
  EXPECT_NEAR(scene.Scale().x, 1280 / 2272.0f, 1e-4f);
}

TEST_F(FatalityManagerTest, WithoutLuckNothingPlays) {
  Lie("dead");
  EXPECT_EQ(Next(Manager("0")), FatalityType::None);
}
}  // namespace
