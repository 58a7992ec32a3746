/*
 * Checks the order of the lessons for a new player, the slow motion during the first one, and what
 * is remembered afterwards. No level is played: the tests raise the static events of the level,
 * the batter, the upgrades and the game themselves, and the manager under test reacts to them.
 * Time matters just for the slow motion, where Steps moves the world on. The lessons build on each
 * other, so the events in the first test have to keep their order.
 */
#include "gameplay/tutorial_manager.h"

#include "core/prefs/custom_prefs.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/level.h"
#include "gameplay/tutorial_popup_animation_info.h"

namespace {
class TutorialManagerTest : public testing::Test {
 protected:
  // The manager is added before the preload event is raised, so that it is there to hear it.
  // tutorials_ refers to a component inside world_ and therefore has to be declared after it.
  TutorialManagerTest() : tutorials_(world_.Root().AddChild("Tutorials").Add<TutorialManager>()) {
    GameManager::OnGamePreLoad.Raise();
  }
  void Steps(int count) {
    while (count-- > 0) world_.Step();
  }
  static void Enter(LevelState state) { Level::OnLevelStateChanged.Raise(state, {}); }
  // Names each active lesson, followed by a space, in a fixed order. One comparison thus also
  // shows that the others are inactive: "hit amazing " means exactly these two, and an empty
  // string means none of the four.
  std::string Active() const {
    std::string active;
    if (tutorials_.IsHitTutorialActive()) active += "hit ";
    if (tutorials_.IsRizadoZivevAbilityTutorialActive()) active += "dash ";
    if (tutorials_.IsAmazingHitTutorialActive()) active += "amazing ";
    if (tutorials_.IsUpgradeTutorialActive()) active += "upgrade ";
    return active;
  }
  Services services_;
  World world_{services_};
  TutorialManager& tutorials_;
};

TEST_F(TutorialManagerTest, LeadsFromLessonToLesson) {
  EXPECT_EQ(Active(), "hit ");
  EXPECT_FALSE(tutorials_.IsAbilityAvailable());
  UpgradeManager::OnUpgradeLeveledUp.Raise(UpgradeType::VelocityIncreasing);  // too early to mean anything
  Enter(LevelState::Finish);
  EXPECT_EQ(Active(), "dash ");
  Enter(LevelState::Finish);  // nothing to dash at on the way
  EXPECT_EQ(Active(), "dash ");
  EXPECT_FALSE(tutorials_.IsAbilityAvailable());

  // The help makes the ability available and stops the clock until it is ended. Ending it with
  // true takes the ability away again and leaves the lesson open; ending it with false completes
  // the lesson and keeps the ability.
  tutorials_.StartRizadoZivevAbilityMiniHelp({});
  EXPECT_TRUE(tutorials_.IsAbilityAvailable() && tutorials_.IsAbilityTutorialFreezeActive());
  EXPECT_EQ(Clock::Main().Scale(), 0);
  tutorials_.StopRizadoZivevAbilityMiniHelp(true);  // the first of two obstacles
  EXPECT_FALSE(tutorials_.IsAbilityAvailable() || tutorials_.IsAbilityTutorialFreezeActive());
  EXPECT_EQ(Clock::Main().Scale(), 1);
  EXPECT_FALSE(tutorials_.IsRizadoZivevAbilityTutorialFinished());
  tutorials_.StopRizadoZivevAbilityMiniHelp(false);
  EXPECT_TRUE(tutorials_.IsAbilityAvailable() && tutorials_.IsRizadoZivevAbilityTutorialFinished());
  // Finishing the flight after the dash lesson brings the hit lesson back, together with the one
  // for the amazing hit.
  Enter(LevelState::Finish);
  EXPECT_EQ(Active(), "hit amazing ");
  Enter(LevelState::Finish);
  EXPECT_EQ(Active(), "upgrade ");

  int finished = 0;
  const auto heard = TutorialManager::OnUpgradeTutorialFinished.Subscribe([&] { ++finished; });
  // The early upgrade above did not count, so one is still needed here. The second must not report
  // the end again.
  UpgradeManager::OnUpgradeLeveledUp.Raise(UpgradeType::VelocityIncreasing);
  UpgradeManager::OnUpgradeLeveledUp.Raise(UpgradeType::VelocityIncreasing);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(tutorials_.IsAnyTutorialActive());
  // The keys are spelled out because saved games depend on them: under another name a finished
  // lesson would not be found again.
  for (const char* key : {"is_hit_tutorial_finished", "is_duvivu_bison_ability_tutorial_finished",
                          "is_amazing_hit_tutorial_finished", "is_upgrade_tutorial_finished"})
    EXPECT_TRUE(CustomPrefs::GetBool(key)) << key;
}

TEST_F(TutorialManagerTest, SlowsDownOnlyWhileTheBatIsAwaited) {
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"the bat is through", [] { BeatingCharacter::OnBeat.Raise(); }},
      {"a restart", [] { GameManager::OnGameRestart.Raise(); }},
  };
  GameManager::Instance();
  Steps(5);
  // The freeze must come after more than 59 steps and by step 71, and be gone 15 steps after the
  // end. Neither event finishes the lesson, so the next round can freeze again.
  for (const auto& [name, end] : ends) {
    Enter(LevelState::WaitingKick);
    Steps(59);
    EXPECT_FALSE(tutorials_.IsHitTutorialFreezeActive()) << name;
    Steps(12);
    EXPECT_TRUE(tutorials_.IsHitTutorialFreezeActive()) << name;
    EXPECT_NEAR(Clock::Main().Scale(), 0.1f, 1e-4) << name;
    end();
    Steps(15);
    EXPECT_FALSE(tutorials_.IsHitTutorialFreezeActive()) << name;
    EXPECT_FLOAT_EQ(Clock::Main().Scale(), 1) << name;

    Enter(LevelState::WaitingKick);
    Steps(50);
    // It ends at step 50 and is watched until step 80, well past the 71 at which the freeze was
    // seen above. A freeze that was merely pending must therefore be dropped, too.
    end();  // before the freeze came
    Steps(30);
    EXPECT_FALSE(tutorials_.IsHitTutorialFreezeActive()) << name;
  }
  Enter(LevelState::WaitingKick);
  Steps(50);
  Enter(LevelState::Flying);
  Steps(30);
  EXPECT_FALSE(tutorials_.IsHitTutorialFreezeActive());
}

TEST_F(TutorialManagerTest, RemembersWhatWasExplained) {
  EXPECT_TRUE(tutorials_.IsTutorialAniamtionAvailable(TutorialType::None));
  EXPECT_TRUE(tutorials_.IsTutorialAniamtionAvailable(TutorialType::Snowman));
  TutorialPopupAnimationInfo::OnAnimationCycleEnded.Raise(TutorialType::Snowman);
  EXPECT_FALSE(tutorials_.IsTutorialAniamtionAvailable(TutorialType::Snowman));
  EXPECT_TRUE(tutorials_.IsTutorialAniamtionAvailable(TutorialType::Elk));
  // The snowman's lesson is stored under this key, whose name differs from that of its type.
  EXPECT_TRUE(CustomPrefs::GetBool("is_ice_hill_tutorial_finished"));
}
}  // namespace
