#pragma once
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"
#include "core/types/tutorial_type.h"

class GUIScreen;
enum class Lesson;
class ICheatsService;
class TutorialSubScreen;
enum class LevelState;

// How the game slows down at the moment to hit; durations are unscaled seconds.
struct HitTutorialInfo {
  float timeScale = 0.1f, timeScaleDecreasingDuration = 0.1f, timeScaleIncreasingDuration = 0.2f;
  REFLECT(HitTutorialInfo, (timeScale, .min = 0, .max = 2), timeScaleDecreasingDuration, timeScaleIncreasingDuration)
};

// Leads a new player through four lessons, each stored when it is finished: the hit, the dash, the hit
// once more, the first upgrade. It slows or stops the game at the moments to act and shows what to do.
class TutorialManager : public SingletonComponent<TutorialManager> {
 public:
  REFLECT(TutorialManager, matchNumberForHitTutorialStart, matchNumberForHitTutorialFinish,
          hitTutorialSecondsBeforeFreezeJump, minMissCountForHitTutorial, hitTutorialInfo, amazingHitTutorialInfo,
          maxMatchesCountForUpgradeTutorial, minSkippedUpgradesForUpgradeTutorial)
  static inline Event<> OnUpgradeTutorialFinished;

  bool IsHitTutorialActive() const { return isHitTutorialActive_; }  // also in the second lesson of it
  bool IsAmazingHitTutorialActive() const { return isAmazingHitTutorialActive_; }
  bool IsRizadoZivevAbilityTutorialActive() const { return isRizadoZivevAbilityTutorialActive_; }
  bool IsUpgradeTutorialActive() const { return isUpgradeTutorialActive_; }
  bool IsAnyTutorialActive() const;
  Lesson ActiveLesson() const;  // of this throw
  bool IsHitTutorialFreezeActive() const { return isHitTutorialFreezeActive_; }
  bool IsAbilityTutorialFreezeActive() const { return isAbilityTutorialFreezeActive_; }

  bool IsHitTutorialFinished() const { return isHitTutorialFinished_; }
  bool IsAmazingHitTutorialFinished() const { return isAmazingHitTutorialFinished_; }
  bool IsRizadoZivevAbilityTutorialFinished() const { return isRizadoZivevAbilityTutorialFinished_; }
  bool IsUpgradeTutorialFinished() const { return isUpgradeTutorialFinished_; }
  bool IsUpgradesAvailable() const { return isUpgradeTutorialFinished_; }
  bool IsAbilityAvailable() const;  // a tap in flight may start the dash

  // For the road: the penguin is about to reach what the dash helps against, and then has used it.
  void StartRizadoZivevAbilityMiniHelp(Vec2 place);
  void StopRizadoZivevAbilityMiniHelp(bool canDisableAbility);
  bool IsTutorialAniamtionAvailable(TutorialType type) const;  // not shown yet
  void ShowAnimationPopupByType(TutorialType type);
  TutorialType CurrentTutorialType() const { return currentTutorialType_; }

  void Construct(Services& services) override;
  void Tick(float dt) override;

 protected:
  void RegisterInstance() override;

 private:
  void RecalculateActiveTutorials();
  bool IsHitFreezeWanted() const;  // in these matches
  const HitTutorialInfo& CurrentHitTutorialInfo() const {
    return isAmazingHitTutorialActive_ ? amazingHitTutorialInfo : hitTutorialInfo;
  }
  void SetHitTutorialFreeze(bool isActive);
  void SetAbilityTutorialFreeze(bool isActive);
  void EndFreezes();
  void FinishAbilityTutorial();
  void FinishUpgradeTutorial();
  TutorialSubScreen* Tutorial() const;  // null while there is no game screen

  void Level_OnLevelStateChanged(LevelState state);
  void EndMatch();
  void GameScreen_OnMainButtonClicked();
  void StatisticsManager_OnMissCountChanged(int missCount);
  void GUIScreen_OnHide(GUIScreen& screen);

  int matchNumberForHitTutorialStart = 0, matchNumberForHitTutorialFinish = 2;
  float hitTutorialSecondsBeforeFreezeJump = 1;  // of game time
  int minMissCountForHitTutorial = 3;
  HitTutorialInfo hitTutorialInfo, amazingHitTutorialInfo;
  int maxMatchesCountForUpgradeTutorial = 0, minSkippedUpgradesForUpgradeTutorial = 5;

  Stored<bool> isHitTutorialFinished_{"is_hit_tutorial_finished"};
  Stored<bool> isRizadoZivevAbilityTutorialFinished_{"is_duvivu_bison_ability_tutorial_finished"};
  Stored<bool> isAmazingHitTutorialFinished_{"is_amazing_hit_tutorial_finished"};
  Stored<bool> isUpgradeTutorialFinished_{"is_upgrade_tutorial_finished"};

  bool isHitTutorialActive_ = false, isAmazingHitTutorialActive_ = false;
  bool isRizadoZivevAbilityTutorialActive_ = false, isUpgradeTutorialActive_ = false;
  bool isHitTutorialFreezeActive_ = false;
  bool isAbilityTutorialFreezeActive_ = false, isAbilityTutorialFreezeWasActivated_ = false;
  bool canFinishRizadoZivevAbilityTutorial_ = false;  // at the end of the match
  bool isMissed_ = false;                             // since the penguin jumped
  TutorialType currentTutorialType_ = TutorialType::None;
  float timeToHitFreeze_ = 0;  // 0: none is coming
  const ICheatsService* cheats_ = nullptr;
};
