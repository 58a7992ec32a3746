/*
 * Checks how distances turn into leagues and goals, and how the league board pays gems for them.
 * The first fixture builds a small ladder from text and asks it directly; the second, derived from
 * it, loads the real templates, sends throws through the board and steps the world until the board
 * reports its end. Results are read from the one StatisticsManager record and from CustomPrefs, so
 * throws within a test build on each other. A throw has to reach the board before the record is
 * raised, which Show takes care of.
 */
#include "economy/record/statistics_manager.h"
#include "engine/platform/input.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "gameplay/boards/bigboard_map_view.h"
#include "gameplay/boards/score_board_view.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/camera/camera_controller.h"

namespace {
constexpr auto kLadder = R"({ "name": "Leagues", "components": [{ "type": "LeagueManager", "bestDistanceOffset": 50,
  "LeagueDistancesConfigJson": "REMOTE", "leagues": [
  { "leagueKey": "bronze_1_key", "leagueIndex": 0, "distanceForReach": 500, "leagueGemsReward": 5 },
  { "leagueKey": "bronze_2_key", "leagueIndex": 1, "distanceForReach": 1000, "leagueGemsReward": 10,
    "isUpgradableLeague": true },
  { "leagueKey": "bronze_3_key", "leagueIndex": 2, "distanceForReach": 2000, "leagueGemsReward": 20.5 },
  { "leagueKey": "rubin_key", "leagueIndex": 3, "distanceForReach": 3000, "leagueGemsReward": 40 }] }] })";

class LeaguesTest : public testing::Test {
 protected:
  // Pastes the distances into a JSON string, so they may hold no quotes or backslashes. Each call
  // adds another ladder to the same world.
  LeagueManager& Ladder(const std::string& remoteDistances = "") {
    std::string text = kLadder;
    text.replace(text.find("REMOTE"), 6, remoteDistances);
    return *world_.Instantiate(Template("ladder", text)).Get<LeagueManager>();
  }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  static StatisticsManager& Record() { return *StatisticsManager::Instance(); }

  Services services_;
  World world_{services_};
};

TEST_F(LeaguesTest, ADistanceBelongsToTheLastLeagueItReaches) {
  const LeagueManager& ladder = Ladder();
  const auto indexAt = [&](float distance) {
    const League* league = ladder.GetLeague(distance);
    return league ? league->leagueIndex : -1;
  };
  EXPECT_EQ(indexAt(499.9f), -1);
  EXPECT_EQ(indexAt(500), 0);
  EXPECT_EQ(indexAt(1999), 1);
  EXPECT_EQ(indexAt(1e6f), 3);
  // An int asks GetLeague for an index and a float for a distance: 1 gives the league at 1000,
  // 1.0f would give null.
  EXPECT_EQ(ladder.UpgradableLeagues(), std::vector{ladder.GetLeague(1)});
}

TEST_F(LeaguesTest, TheGoalIsTheNextLeagueUntilTheLastOneWasReached) {
  LeagueManager& ladder = Ladder();
  ladder.CheckDistance(100);
  EXPECT_EQ(ladder.MaxDistance(), 500);
  ladder.CheckDistance(1200);
  EXPECT_EQ(ladder.MaxDistance(), 2000);
  EXPECT_TRUE(Record().GetIsLeagueReach("bronze_1_key") && Record().GetIsLeagueReach("bronze_2_key"));
  EXPECT_FALSE(Record().GetIsLeagueReach("bronze_3_key"));

  ladder.CheckDistance(3000);
  EXPECT_FALSE(ladder.IsFakeLeague());
  ladder.CheckDistance(10);  // a bad throw changes nothing about that
  EXPECT_FALSE(ladder.IsFakeLeague());
  // With no league left the goal is the record plus bestDistanceOffset, 3000 + 50; a user's best
  // of 4000 lies beyond that and is taken without the offset.
  Record().MaxDistance = 3000;
  EXPECT_EQ(ladder.MaxDistance(), 3050);
  ladder.SetBestUserDistance(4000);
  EXPECT_EQ(ladder.MaxDistance(), 4000);
}

// Values are matched by position: two leave the later leagues at their own distances, and of six
// the last two are dropped.
TEST_F(LeaguesTest, RemoteDistancesReplaceAsManyAsTheyAre) {
  EXPECT_EQ(Ladder("[400, 900]").Leagues()[1].distanceForReach, 900);
  EXPECT_EQ(Ladder("[400, 900]").Leagues()[2].distanceForReach, 2000);
  EXPECT_EQ(Ladder("[1, 2, 3, 4, 5, 6]").Leagues()[3].distanceForReach, 4);
  // A list that is damaged anywhere changes nothing: even the readable 400 before true isn't taken
  // over.
  for (const char* damaged : {"[400, 900", "{}", "[400, true]"})
    EXPECT_EQ(Ladder(damaged).Leagues()[0].distanceForReach, 500) << damaged;
}

// The real board and the real ladder.
class LeagueMapTest : public LeaguesTest {
 protected:
  LeagueMapTest() {
    world_.Instantiate(*Asset<Template>("templates/gameplay/camera.json"));
    world_.Instantiate(*Asset<Template>("templates/managers/leagues.json"));
  }
  // As the level does after a throw: the map first, then the record.
  BigboardMapView& Show(float distance) {
    auto& map = *world_.Instantiate(*Asset<Template>("templates/boards/league-map.json")).Get<BigboardMapView>();
    map.Show({-1000, 0}, distance);
    // Raised only now, so the board still saw the record from before this throw; the maximum keeps
    // a shorter throw from lowering it.
    Record().MaxDistance = std::max<float>(Record().MaxDistance, distance);
    return map;
  }
  void PlayToTheEnd() {
    bool hasAppeared = false;
    const auto listener = BigboardMapView::OnBigboardAppear.Subscribe([&] { hasAppeared = true; });
    // Gives up after 3600 steps, so a board that never ends fails the test instead of hanging it.
    for (int i = 0; i < 60 * 60 && !hasAppeared; ++i) world_.Step();
    EXPECT_TRUE(hasAppeared);
  }
  int StepsToTheEnd(bool isTapping) {
    Show(100);
    bool hasAppeared = false;
    const auto listener = BigboardMapView::OnBigboardAppear.Subscribe([&] { hasAppeared = true; });
    int steps = 0;
    for (; !hasAppeared && steps < 3600; ++steps) {
      if (isTapping) Input::Point({PointerPhase::Down, {}});
      world_.Step();
    }
    CustomPrefs::SetBool("is_first_time_bigboard_shown", true);
    return steps;
  }
  // Includes a league at exactly this distance. On the ladder above, 1000 would give 5 + 10 = 15.
  static float GemsUpTo(float distance) {
    float gems = 0;
    for (const League& league : LeagueManager::Instance()->Leagues())
      if (league.distanceForReach <= distance) gems += league.leagueGemsReward;
    return gems;
  }
  static float DistanceOf(int index) { return LeagueManager::Instance()->GetLeague(index)->distanceForReach; }
  static Node& On(BigboardMapView& map, const std::string& path) {
    return *map.GetNode().Find("Writing/Canvas/window/road/" + path);
  }
};

TEST_F(LeagueMapTest, ATapSkipsTheWayAlongTheRoad) {
  const int alone = StepsToTheEnd(false);
  EXPECT_LT(StepsToTheEnd(true), alone - 100);
}

TEST_F(LeagueMapTest, EachLeaguePassedByARecordOpensAndPaysOnce) {
  // The fraction tests the rounding, and 234.6 plus the later 100 must still end short of the next
  // league.
  const float distance = DistanceOf(2) + 234.6f;
  auto& map = Show(distance);
  PlayToTheEnd();
  EXPECT_EQ(Record().Gems(), GemsUpTo(distance));
  const auto isFilled = [&](const char* key) { return On(map, key).Get<BigboardCheckpointView>()->Progress(); };
  EXPECT_EQ(isFilled("bronze_2_key"), 1);
  EXPECT_GT(isFilled("bronze_3_key"), 0);
  EXPECT_EQ(isFilled("silver_1_key"), 0);
  // Puts the space after the first digit, which fits four-digit distances only: 1234.6 becomes
  // 1235 and then 1 235 m.
  EXPECT_EQ(On(map, "flag/distance/text").Get<Label>()->Text(),
            std::to_string(static_cast<int>(distance + 0.5f)).insert(1, " ") + " m");
  map.GetNode().Destroy();

  Show(distance - 100);  // shorter
  PlayToTheEnd();
  Show(distance + 100).GetNode().Destroy();  // farther, in the same league
  EXPECT_EQ(Record().Gems(), GemsUpTo(distance));
}

TEST_F(LeagueMapTest, ATapSkipsTheFirstScroll) {
  auto& map = Show(10);
  // A reference, so road.x follows the board, while before is a copy. The second tap has to move
  // the road at once, as no step runs in between.
  const auto& road = map.GetNode().Find("Writing/Canvas/window/road")->Get<UiRect>()->position;
  bool isSkipped = false;
  const auto listener = BigboardMapView::OnScrollSkipped.Subscribe([&] { isSkipped = true; });
  Input::Point({PointerPhase::Down, {}});
  EXPECT_FALSE(isSkipped);  // the board still falls
  for (int i = 0; i < 66; ++i) world_.Step();
  const float before = road.x;
  Input::Point({PointerPhase::Down, {}});
  EXPECT_TRUE(isSkipped);
  EXPECT_GT(std::abs(road.x - before), 1000);
}

TEST_F(LeagueMapTest, LeavingEarlyOrQuittingCostsNoGems) {
  auto& left = Show(DistanceOf(3) + 1);
  Steps(30);
  EXPECT_EQ(Record().Gems(), 0);
  // Destroying the board pays what its animation hasn't paid yet.
  left.GetNode().Destroy();
  EXPECT_EQ(Record().Gems(), GemsUpTo(DistanceOf(3)));

  auto& quit = Show(DistanceOf(5) + 1);
  Steps(1);
  GameManager::OnGameUnload.Raise();
  EXPECT_EQ(Record().Gems(), GemsUpTo(DistanceOf(5)));
  // Unloading has already paid, so the destruction that follows must add nothing.
  quit.GetNode().Destroy();
  EXPECT_EQ(Record().Gems(), GemsUpTo(DistanceOf(5)));
}

// Whenever the program is killed, the record holds the gems or the promise of them, never both.
TEST_F(LeagueMapTest, TheGemsOfAKilledGameArePaidAtTheNextStart) {
  const float earned = GemsUpTo(DistanceOf(3));
  const auto worth = [&] { return Record().Gems() + CustomPrefs::GetFloat("owed_league_gems"); };
  // Checked inside the event: by the time a payment is announced, the promise has to be reduced by
  // the same amount.
  const auto listener = StatisticsManager::OnGemsChanged.Subscribe([&](float, bool) { EXPECT_EQ(worth(), earned); });
  Show(DistanceOf(3) + 1);
  EXPECT_EQ(worth(), earned);
  PlayToTheEnd();
  EXPECT_EQ(Record().Gems(), earned);

  // Sets up a kill with 15 gems still promised; the first start pays them, the second must find
  // nothing owed.
  CustomPrefs::SetFloat("owed_league_gems", 15);
  CustomPrefs::SetFloat("gems_count", earned - 15);
  for (int start = 0; start < 2; ++start) GameManager::OnGamePreLoad.Raise();
  EXPECT_EQ(Record().Gems(), earned);
}

TEST_F(LeagueMapTest, ALeagueReachedToThePointOpensWithTheNextRecord) {
  // Exactly on the threshold the board holds this league back, although GemsUpTo would count it; 5
  // more open it.
  Show(DistanceOf(1));
  PlayToTheEnd();
  EXPECT_EQ(Record().Gems(), GemsUpTo(DistanceOf(0)));
  Show(DistanceOf(1) + 5);
  PlayToTheEnd();
  EXPECT_EQ(Record().Gems(), GemsUpTo(DistanceOf(1)));
}

TEST_F(LeagueMapTest, TheLastLeagueNeedsNoWayBehindIt) {
  // Also reached exactly, but paid at once, unlike a league that has another one behind it.
  Show(DistanceOf(9));
  PlayToTheEnd();
  EXPECT_EQ(Record().Gems(), GemsUpTo(DistanceOf(9)));
}

TEST_F(LeagueMapTest, TheScoreBoardTellsTheDistance) {
  auto& board = *world_.Instantiate(*Asset<Template>("templates/boards/score-board.json")).Get<ScoreBoardView>();
  board.Initialize({}, 1234.6f);
  Steps(60);
  const auto* text = board.GetNode().Find("Writing/Canvas/distance")->Get<Label>();
  EXPECT_EQ(text->Text(), "1 235 m");
  EXPECT_TRUE(text->IsEnabled());
  auto& best = *world_.Instantiate(*Asset<Template>("templates/boards/best-score-board.json")).Get<ScoreBoardView>();
  best.Initialize({}, 5000);
  Steps(60);
}
}  // namespace
