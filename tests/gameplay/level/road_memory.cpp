/*
 * Writes into the preferences what earlier matches would have left, then plays and checks where
 * the marks and the fallen penguins stand on the road. The preferences are set before the game
 * opens, except where a change between two runs is the point. Places are compared in world x,
 * which falls as the penguin flies, so a distance of 900 lies near -900.
 */
#include "economy/record/statistics_manager.h"
#include "meta/leagues/league_manager.h"
#include "tests/support/whole_game.h"

namespace {
// Matches of the whole game: what earlier ones left on the road.
class RoadMemoryTest : public WholeGame {
 protected:
  void TakeOff() {
    Open();
    dynamic_cast<ReviveService&>(services_.Get<IReviveService>()).IsEnabled = false;
    Kick();
  }
  static float PenguinX() { return TheLevel().CurrentFlyingCharacterPosition().x; }
  // The node must exist: Find gives null for an unknown name, and the result is used without a
  // check.
  static float XOf(const char* name) { return TheLevel().GetNode().Find(name)->WorldPosition().x; }
};

TEST_F(RoadMemoryTest, MarksAreCrossedWhereTheyStandAndTheFallenStay) {
  CustomPrefs::SetFloat(GamePrefs::MAX_DISTANCE, 400);
  CustomPrefs::SetInt("BeatForce", 25);  // as far as a league in one go
  CustomPrefs::SetString("dead_characters", R"([{"xPosition": -900, "animationName": "dead_sit", "skinName": ""}])");
  TakeOff();
  // This value means "not reached yet", and it is so large that a line that is missed also fails
  // the checks at the end.
  float bestLine = 1e9f, leagueLine = 1e9f, fallen = 1e9f;
  const auto best = Level::OnBestScoreLineReached.Subscribe([&] { bestLine = XOf("Best line") - PenguinX(); });
  const auto league = Level::OnLeagueLineReached.Subscribe([&] {
    // Keeps the first crossing only, since further league lines may be reached in the same flight.
    if (leagueLine == 1e9f) leagueLine = XOf("League line") - PenguinX();
  });
  const auto distance = Level::OnDistanceChanged.Subscribe([&](float d) {
    // Measures once, at the first report of 900 or more, when he is about to pass the one who fell
    // at -900.
    if (d < 900 || fallen != 1e9f) return;
    fallen = XOf("Earlier penguin") - PenguinX();
    DistanceMarks slow;  // on a road that moves along with the penguin
    slow.Init(TheLevel(), {0.5f, 0}, 1000);
    DistanceMarks still;
    still.Init(TheLevel(), {}, 1000);
    EXPECT_NEAR(slow.XAt(TheLevel().Distance()), still.XAt(TheLevel().Distance()), 0.1f);
    // At the current distance both kinds of road agree. Ahead of him the moving one halves the
    // way: a mark 600 further on stands where the still road has the one 300 further on.
    EXPECT_NEAR(slow.XAt(TheLevel().Distance() + 600), still.XAt(TheLevel().Distance() + 300), 0.1f);
  });
  ASSERT_TRUE(
      StepUntil([] { return TheLevel().Distance() > LeagueManager::Instance()->GetLeague(0)->distanceForReach; }));
  // Ends the flight once the first league is passed, so both lines have been crossed by then.
  TheLevel().CurrentFlyingCharacter()->SetCharacterPositionAndFinishHim({PenguinX(), 0});
  ASSERT_TRUE(StepUntil([] { return Is(LevelState::Finish); }));
  constexpr float kStep = 150;  // of the penguin's way
  EXPECT_NEAR(bestLine, 0, kStep);
  EXPECT_NEAR(leagueLine, 0, kStep);
  EXPECT_NEAR(fallen, 0, 1000);  // obstacles push it out from under them

  const float end = std::nearbyint(-TheLevel().Distance());
  // Beyond -1000 the new place cannot be mistaken for the one stored at -900.
  ASSERT_LT(end, -1000);
  TheLevel().RestartLevel();
  const auto stored = CustomPrefs::GetObjectValue<std::vector<DeadFlyingCharacter>>("dead_characters");
  ASSERT_FALSE(stored.empty());
  EXPECT_EQ(stored.back().xPosition, end);
}

TEST_F(RoadMemoryTest, ANewScaleOfDistancesMovesTheBestMarks) {
  CustomPrefs::SetFloat(GamePrefs::MAX_DISTANCE, 4000);
  Open();
  const float before = XOf("Best flag");
  CustomPrefs::SetInt(NameOf(UpgradeType::VelocityIncreasing), 40);  // by no upgrade
  TheLevel().RestartLevel();
  world_.Step();
  EXPECT_EQ(TheLevel().GetNode().GetAllInChildren<DistanceMark>().size(), 2u) << "the flag and its line";
  // The flag stands for the same distance but has moved to the right, nearer to the start.
  EXPECT_GT(XOf("Best flag"), before + 100);
}

TEST_F(RoadMemoryTest, DamagedMemoriesCountAsNone) {
  // The text breaks off in the middle of a key, so it cannot be parsed; the match must run all the
  // same and put nobody on the road.
  CustomPrefs::SetString("dead_characters", R"([{"xPosition": -900, "animat)");
  TakeOff();
  ASSERT_TRUE(StepUntil([] { return TheLevel().Distance() > 600; }));
  EXPECT_EQ(TheLevel().GetNode().Find("Earlier penguin"), nullptr);
}
}  // namespace
