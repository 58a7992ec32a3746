/*
 * Sets up the game's services and a world for a test and drives them step by step, so that game
 * time passes only as fast as the test asks. The constructor binds the services, Open loads the
 * scene and waits for a level that can start, and JumpUp and Kick then take that level to the
 * flight. Waiting goes through StepUntil, which gives up after a limit.
 */
#pragma once
#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "economy/record/statistics_manager.h"
#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/levels_manager.h"
#include "tests/support/play.h"
#include "ui/screens/game_screen.h"

// The game scene without a window, for a player who knows how to play.
class WholeGame : public testing::Test {
 protected:
  WholeGame() {
    // Real time is tied to the stepped clock, so waits measured in real time also pass by stepping
    // and do not depend on the machine's speed.
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
    Random::Seed(7);
    MainInstaller::InstallBindings(services_);
    ServicesInstaller::InstallBindings(services_);
    FinishLessons();
  }
  void Open() {
    Detach(services_.Get<IReviveService>().Initialize());
    world_.LoadScene(*Asset<Template>("templates/scenes/game.json"));
    StatisticsManager::Instance()->CanUseFakeFlyingCharacter = false;  // the bear is awake
    // The level appears some steps after the scene is loaded, so each link is tested for null.
    // TheLevel and the helpers built on it dereference without a test and need this wait to have
    // succeeded.
    ASSERT_TRUE(StepUntil([] {
      const auto levels = LevelsManager::InstanceIfExist();
      return levels && levels->CurrentLevel() && TheLevel().IsGameStartAvailable();
    }));
    StepFor(1);
  }
  void JumpUp() {  // ready for the kick
    GameManager::Instance()->StartGame(true);
    ASSERT_TRUE(StepUntil([] { return Is(LevelState::WaitingKick); }));
  }
  void Kick() {  // a good one
    JumpUp();
    // The click waits until the height predicted for the beat is below 340 and the penguin is
    // still above it: with 300 predicted, a penguin at 350 passes and one at 290 does not.
    ASSERT_TRUE(StepUntil([] {
      const float y =
          Penguin().CalculateYPositionInMomentOfFallingDown(BeatingCharacter::DELAY_BEFORE_BEAT_ANIMATION_EVENT);
      return y < 340 && Penguin().GetNode().WorldPosition().y > y;
    }));
    GameScreen::OnMainButtonClicked.Raise();
    ASSERT_TRUE(StepUntil([] { return Is(LevelState::Flying); }, 1));
  }
  // Counts 60 steps to the second, so a limit of 1 allows 60 steps. The condition is asked before
  // each step and once more at the end, which catches success on the last step but also means that
  // it is called again after it has come true.
  bool StepUntil(const std::function<bool()>& condition, double seconds = 30) {
    for (int i = 0; i < seconds * 60 && !condition(); ++i) world_.Step();
    return condition();
  }
  void StepFor(double seconds) {
    StepUntil([] { return false; }, seconds);
  }
  static Level& TheLevel() { return *LevelsManager::Instance()->CurrentLevel(); }
  static bool Is(LevelState state) { return TheLevel().CurrentLevelState() == state; }
  static FlyingCharacter& Penguin() { return *TheLevel().CurrentFlyingCharacter(); }
  static BeatingCharacter& Bear() { return *TheLevel().CurrentBeatingCharacter(); }

  // The world is built from the services, so they must be declared first; they are then also
  // destroyed after it.
  Services services_;
  World world_{services_};
};
