#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "app/game/game_manager.h"
#include "core/prefs/custom_prefs.h"
#include "economy/record/statistics_manager.h"
#include "engine/math/random.h"
#include "engine/reflect/json.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/level/revive_service.h"
#include "tests/support/own_data.h"
#include "ui/screens/game_screen.h"
#include "ui/screens/gui_screen_manager.h"

namespace {
// Matches of the whole game: what earlier ones left on the road.
class RoadMemoryTest : public testing::Test {
 protected:
  RoadMemoryTest() {
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    Random::Seed(7);
    MainInstaller::InstallBindings(services_);
    ServicesInstaller::InstallBindings(services_);
    for (const char* tutorial : {"is_hit_tutorial_finished", "is_amazing_hit_tutorial_finished"})
      CustomPrefs::SetBool(tutorial, true);
  }
  bool StepUntil(const std::function<bool()>& condition, int seconds = 60) {
    for (int i = 0; i < seconds * 60 && !condition(); ++i) world_.Step();
    return condition();
  }
  static Level& TheLevel() { return *LevelsManager::Instance()->CurrentLevel(); }
  static bool Is(LevelState state) { return TheLevel().CurrentLevelState() == state; }

  // To the moment after the kick, and a good one.
  void TakeOff() {
    world_.LoadScene(*Asset<Template>("templates/scenes/bootstrap.json"));
    const auto isReady = [] {
      return GameManager::InstanceIfExist() && LevelsManager::InstanceIfExist() &&
             LevelsManager::Instance()->CurrentLevel() && TheLevel().IsGameStartAvailable();
    };
    ASSERT_TRUE(StepUntil(isReady));
    StepUntil([] { return false; }, 2);
    GameManager::Instance()->StartGame(true);
    ASSERT_TRUE(StepUntil([] { return Is(LevelState::WaitingKick); }));
    StepUntil([] { return false; }, 1);
    GameScreen::OnMainButtonClicked.Raise();
    ASSERT_TRUE(StepUntil([] { return Is(LevelState::Flying); }, 5));
    TheLevel().CurrentFlyingCharacter()->Relaunch({-5000, 2500});
  }
  static float PenguinX() { return TheLevel().CurrentFlyingCharacterPosition().x; }
  static float XOf(const char* name) { return TheLevel().GetNode().Find(name)->WorldPosition().x; }

  OwnData data_;
  Services services_;
  World world_{services_};
};

TEST_F(RoadMemoryTest, MarksAreCrossedWhereTheyStandAndTheFallenStay) {
  CustomPrefs::SetFloat(GamePrefs::MAX_DISTANCE, 400);
  for (const char* upgrade : {"BeatForce", "MaxVelocity"}) CustomPrefs::SetInt(upgrade, 40);  // as far as a league
  CustomPrefs::SetString("dead_characters", R"([{"xPosition": -900, "animationName": "dead_sit", "skinName": ""}])");
  TakeOff();
  float bestLine = 1e9f, leagueLine = 1e9f, fallen = 1e9f;
  const auto best = Level::OnBestScoreLineReached.Subscribe([&] { bestLine = XOf("Best line") - PenguinX(); });
  const auto league = Level::OnLeagueLineReached.Subscribe([&] {
    if (leagueLine == 1e9f) leagueLine = XOf("League line") - PenguinX();
  });
  const auto distance = Level::OnDistanceChanged.Subscribe([&](float d) {
    if (d < 900 || fallen != 1e9f) return;
    fallen = XOf("Earlier penguin") - PenguinX();
    DistanceMarks slow;  // on a road that moves along with the penguin
    slow.Init(TheLevel(), {0.5f, 0}, 1000);
    DistanceMarks still;
    still.Init(TheLevel(), {}, 1000);
    EXPECT_NEAR(slow.XAt(TheLevel().Distance()), still.XAt(TheLevel().Distance()), 0.1f);
    EXPECT_NEAR(slow.XAt(TheLevel().Distance() + 600), still.XAt(TheLevel().Distance() + 300), 0.1f);
  });
  ASSERT_TRUE(StepUntil(
      [&] {
        services_.Get<IReviveService>().ReviveCancel();
        return Is(LevelState::Finish);
      },
      120));
  constexpr float kStep = 150;  // of the penguin's way
  EXPECT_NEAR(bestLine, 0, kStep);
  EXPECT_NEAR(leagueLine, 0, kStep);
  EXPECT_NEAR(fallen, 0, kStep);

  const float end = std::nearbyint(-TheLevel().Distance());
  ASSERT_LT(end, -1000);
  TheLevel().RestartLevel();
  const auto stored = CustomPrefs::GetObjectValue<std::vector<DeadFlyingCharacter>>("dead_characters");
  ASSERT_FALSE(stored.empty());
  EXPECT_EQ(stored.back().xPosition, end);
}

TEST_F(RoadMemoryTest, DamagedMemoriesCountAsNone) {
  CustomPrefs::SetString("dead_characters", R"([{"xPosition": -900, "animat)");
  TakeOff();
  ASSERT_TRUE(StepUntil([] { return TheLevel().Distance() > 600; }));
  EXPECT_EQ(TheLevel().GetNode().Find("Earlier penguin"), nullptr);
}
}  // namespace
