/*
 * Takes matches of the whole game through their states, from the sleeping bear and the jump over
 * kick, flight and landing to the revive, the whacking or the menu. Most tests step the world
 * until a state is reached, act there as a player would, and check what the level, the statistics
 * or the camera say. Others raise the game's events by hand to check the counting alone. Several
 * repeat the match in the same game, so that anything left over from the round before shows up.
 */
#include "core/effects/particle_system_handler.h"
#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "economy/record/statistics_manager.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/locations/background_manager.h"
#include "tests/support/whole_game.h"

namespace {
using MatchTest = WholeGame;

TEST_F(MatchTest, TheHeightOfThePenguinDecidesTheKick) {
  Open();
  auto& bear = Bear();
  // An empty answer means that the bat cannot reach him; -1 stands for it here, as it is no
  // possible angle.
  const auto angle = [&](float height) { return bear.BeatingAngleForYPosition(height).value_or(-1); };
  EXPECT_EQ(angle(39), -1);
  EXPECT_EQ(angle(40), 15);
  // Heights from 40 to 640 map evenly to angles from 15 to 75: 340 is halfway, so 15 + 300 / 600 *
  // 60 = 45. One unit outside either end gives no angle at all.
  EXPECT_NEAR(angle(340), 45, 0.01f);
  EXPECT_EQ(angle(640), 75);
  EXPECT_EQ(angle(641), -1);
  EXPECT_TRUE(bear.IsIdealKickWithYPosition(340));
  EXPECT_FALSE(bear.IsIdealKickWithYPosition(500));

  EXPECT_FALSE(bear.CalculateBeatVelocity({0, 700}));
  EXPECT_EQ(TheLevel().KickType, BitKickType::MISS);
  const auto normal = bear.CalculateBeatVelocity({0, 340});
  ASSERT_TRUE(normal);
  EXPECT_NEAR(normal->Length(), bear.BeatForce(), 1);
  // At 45 degrees both parts are equally long, and x is negative because the flight goes to the
  // left.
  EXPECT_NEAR(normal->x, -normal->y, 1);
  bear.Beat(340);
  EXPECT_TRUE(bear.IsIdealKick());
  // The same height now gives at least a tenth more speed, since the swing just made was an ideal
  // one.
  EXPECT_GT(bear.CalculateBeatVelocity({0, 340})->Length(), normal->Length() * 1.1f);
  EXPECT_EQ(TheLevel().KickType, BitKickType::AMAZING);
  bear.Beat(600);  // too early for another swing
  // A swing at 600 would not be ideal, so the kept answer shows that it was ignored.
  EXPECT_TRUE(bear.IsIdealKick());
}

TEST_F(MatchTest, TheBearSleepsUntilATapWakesHim) {
  // Loads the scene by hand instead of calling Open, because the bear has to be found asleep here.
  world_.LoadScene(*Asset<Template>("templates/scenes/game.json"));
  const auto isReady = [] { return TheLevel().IsGameStartAvailable(); };
  ASSERT_TRUE(StepUntil([] { return LevelsManager::InstanceIfExist() && LevelsManager::Instance()->CurrentLevel(); }));
  StepFor(0.5);
  EXPECT_FALSE(isReady());
  Input::Point({PointerPhase::Down, {}});
  Input::Point({PointerPhase::Up, {}});
  EXPECT_TRUE(isReady());  // the same tap starts a match
  GameManager::Instance()->RestartGame();
  StepFor(0.1);
  EXPECT_FALSE(isReady());  // nobody has played yet
  EXPECT_TRUE(StepUntil(isReady, 4));
  // Once there has been a jump, a restart makes the game ready within a tenth of a second instead
  // of letting the player wait again.
  JumpUp();
  GameManager::Instance()->RestartGame();
  StepFor(0.1);
  EXPECT_TRUE(isReady());
}

TEST_F(MatchTest, AnIdealSwingThatMissesStillEndsItsSlowMotion) {
  Open();
  JumpUp();
  Bear().Beat(340);
  // Moves him far out of reach after the swing has begun, so that it counts as ideal but hits
  // nothing. The slow motion must begin all the same, and it must end without a hit.
  Penguin().GetNode().SetWorldPosition({0, 2000});
  ASSERT_TRUE(StepUntil([] { return Clock::Main().BaseScale() < 1; }, 1));
  EXPECT_TRUE(StepUntil([] { return Clock::Main().BaseScale() == 1; }, 2));
}

TEST_F(MatchTest, ASwingAfterTheLandingLeavesNoSlowMotion) {
  Open();
  for (const float early : {0.02f, 0.05f, 0.08f, 0.11f}) {
    JumpUp();
    // Waits until the height foretold for this many seconds ahead is at the ground or below, so
    // that the swing starts just before the landing. The leads run from about one step (0.02) to
    // about seven (0.11), and so the landing falls into different moments of the swing.
    ASSERT_TRUE(StepUntil([=] { return Penguin().CalculateYPositionInMomentOfFallingDown(early) <= 0; }));
    Bear().Beat(340);  // counts as ideal, like every swing of the third lesson
    ASSERT_TRUE(StepUntil([] { return Is(LevelState::WhackAMole); }, 5));
    EXPECT_EQ(Clock::Main().BaseScale(), 1) << early;
    GameManager::Instance()->RestartGame();
    StepFor(1);
  }
}

TEST_F(MatchTest, ItSnowsInEachMatch) {
  Open();
  const Node& sky = *CameraController::Instance()->SnowFullEffectParentTransform();
  for (int match = 0; match < 3; ++match) {
    Kick();
    const auto effects = sky.GetAllInChildren<ParticleSystemHandler>();
    // Exactly one effect: none would mean that the snow was lost in a restart, two that the old
    // one was left behind. It also guards the call of front below.
    ASSERT_EQ(effects.size(), 1u) << match;
    EXPECT_TRUE(effects.front()->IsPlaying()) << match;
    GameManager::Instance()->RestartGame();
    StepFor(1);
  }
}

TEST_F(MatchTest, AMissLeadsThroughTheWhackingToAnotherThrowOfTheSameRun) {
  Open();
  JumpUp();
  const auto statistics = StatisticsManager::Instance();
  // Read after the jump, when this match is already counted; the same number later on shows that
  // the second throw belongs to the same run.
  const int matches = statistics->MatchesCount();
  ASSERT_TRUE(StepUntil([] { return Is(LevelState::WhackAMole); }));
  EXPECT_EQ(TheLevel().Distance(), 0);
  EXPECT_EQ(statistics->MissInARowCount(), 1);
  EXPECT_EQ(statistics->MatchesFinished, 0);
  ASSERT_TRUE(StepUntil([] { return Is(LevelState::WaitingJump); }));  // the bear does not wait for ever
  EXPECT_EQ(statistics->MatchesCount(), matches);
  GameScreen::OnMainButtonClicked.Raise();
  EXPECT_TRUE(Is(LevelState::WaitingKick));
}

TEST_F(MatchTest, AMatchLeftInAPauseStandsStillUntilTheMenuHidesIt) {
  Open();
  Kick();
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Pause, "test");
  StepFor(1);
  GUIPopupManager::Instance()->GetLastOpenPopup()->GetNode().Find("panel/menu")->Get<Selectable>()->OnClick();
  // From the click on, each step must find the game either paused or already covered by the menu.
  // HasFailure ends the wait at the first broken step, instead of reporting the same failure again
  // and again.
  ASSERT_TRUE(StepUntil([] {
    const bool isHidden = GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Menu) != nullptr;
    EXPECT_TRUE(isHidden || GameManager::Instance()->IsGamePaused());
    return isHidden || HasFailure();
  }));
  StepFor(2);
  EXPECT_FALSE(GameManager::Instance()->IsGamePaused());
}

TEST_F(MatchTest, HitsBetweenTwoLandingsAreACombo) {
  Open();
  std::vector<int> told;
  const auto heard = Level::OnCollisionWithObstacle.Subscribe([&](int count, Vec2) { told.push_back(count); });
  using enum CollisionReactionType;
  // Add raises the count, Nothing reports it unchanged and Reset sets it to 0: 1, 1, 2, 3, 0, 1.
  // The highest count, 3, outlives the reset.
  for (const auto reaction : {Add, Nothing, Add, Add, Reset, Add})
    FlyingCharacter::OnCollide.Raise(CollidableType::Seal, reaction);
  EXPECT_EQ(told, (std::vector{1, 1, 2, 3, 0, 1}));
  EXPECT_EQ(TheLevel().ComboMax(), 3);
}

TEST_F(MatchTest, AReviveIsPaidWithAnotherKick) {
  Open();
  Kick();
  ASSERT_TRUE(StepUntil([] { return TheLevel().Distance() > 50; }));
  Penguin().SetCharacterPositionAndFinishHim(Penguin().GetNode().WorldPosition());
  // Holds without a step in between, so the state changes within the call that finishes him.
  ASSERT_TRUE(Is(LevelState::WaitingRevive));
  auto& revives = services_.Get<IReviveService>();
  ASSERT_TRUE(StepUntil([&] { return revives.IsOfferPending(); }));
  // Kept from before the revive: the new flight has to add to this distance rather than start
  // again from zero.
  const float distance = TheLevel().Distance();
  revives.ReviveByAds();
  ASSERT_TRUE(StepUntil([] { return Is(LevelState::Flying); }));
  ASSERT_TRUE(StepUntil([&] { return TheLevel().Distance() > distance + 50; }));
  EXPECT_FALSE(revives.IsReviveAvailable());  // one for each run
  TheLevel().RestartLevel();
  EXPECT_TRUE(revives.IsReviveAvailable());
}

TEST_F(MatchTest, ARestartEndsAReviveAtAnyMoment) {
  Open();
  auto& revives = services_.Get<IReviveService>();
  // Positive moments are seconds after the landing, with no answer given. Negative ones are
  // seconds after the offer was accepted, so -0.4 restarts the game 0.4 seconds into the revive.
  for (const double moment : {0.5, 1.5, 2.2, -0.1, -0.4, -0.8}) {  // after the landing; after the answer
    Kick();
    ASSERT_TRUE(StepUntil([] { return TheLevel().Distance() > 50; }));
    Penguin().SetCharacterPositionAndFinishHim(Penguin().GetNode().WorldPosition());
    ASSERT_TRUE(Is(LevelState::WaitingRevive));
    if (moment < 0) {
      ASSERT_TRUE(StepUntil([&] { return revives.IsOfferPending(); }));
      revives.ReviveByAds();
    }
    StepFor(std::abs(moment));
    GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Menu, "test");
    GameManager::Instance()->RestartGame();
    StepFor(2);
    ASSERT_TRUE(Is(LevelState::MainMenu)) << moment;
    // The bear must be back for the next round's kick, wherever the revive was cut off.
    EXPECT_TRUE(Bear().GetNode().IsActive());
  }
}

TEST_F(MatchTest, LocationsFollowEachOtherByDistance) {
  Open();
  const auto places = BackgroundManager::Instance();
  std::vector<BackgroundType> due;
  const auto heard = BackgroundManager::OnNeedChangeBackground.Subscribe([&](BackgroundType t) { due.push_back(t); });
  const auto& sequence = places->BackgroundsChangeInfos();
  // Reports a distance just before, at and just after each border. A change must be told once per
  // border, although two of the three reports have reached it. The last place has no successor,
  // hence one change fewer than there are places.
  for (std::size_t i = 0; i < sequence.size(); ++i)
    for (const float away : {-1.0f, 0.0f, 1.0f})
      Level::OnDistanceChanged.Raise(sequence[i].distanceForNextBackground + away);
  ASSERT_EQ(due.size(), sequence.size() - 1);
  for (std::size_t i = 0; i < due.size(); ++i) EXPECT_EQ(due[i], sequence[i + 1].type);
  EXPECT_EQ(TheLevel().CurrentBackground()->Type(), sequence.back().type);
  places->ChangeScenery();
  places->ResetBackgrounds();
  EXPECT_TRUE(places->ExistingBackgrounds().empty());
}

TEST_F(MatchTest, TheCameraShakesFadesAndComesToRest) {
  Open();
  const auto camera = CameraController::Instance();
  const Vec2 rest = camera->View().min;
  camera->ApplyShakeWithDuration(0.2f, 40, 2);
  camera->ApplyShakeWithDuration(0, 0, 0);  // a coin does not end it
  float farthest = 0;
  // Ten steps take about 0.17 seconds, so they all fall within the shake of 0.2. It must move the
  // view sideways only, by no more than its strength of 40 and a little slack.
  for (int i = 0; i < 10; ++i) {
    world_.Step();
    farthest = std::max(farthest, std::abs(camera->View().min.x - rest.x));
    EXPECT_NEAR(camera->View().min.y, rest.y, 0.1f);
  }
  EXPECT_GT(farthest, 5);
  EXPECT_LE(farthest, 41);
  StepFor(0.3);
  EXPECT_NEAR(camera->View().min.x, rest.x, 0.1f);
}
}  // namespace
