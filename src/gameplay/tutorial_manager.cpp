/*
 * Chooses the lesson for a match and slows or stops the game at the moment to act.
 * RecalculateActiveTutorials picks it from the stored flags. For a hit, the WaitingKick state arms
 * a countdown, Tick runs it down, and SetHitTutorialFreeze slows time until the button or the bat
 * ends it. The dash is driven by calls to the two MiniHelp methods. EndMatch stores what was
 * finished and picks again. Both freezes change the same time scale and switch hints on the
 * TutorialSubScreen.
 */
#include "gameplay/tutorial_manager.h"

#include "core/gui/gui_popup_manager.h"
#include "core/gui/gui_screen_manager.h"
#include "core/gui/screen_events.h"
#include "debug/cheats_service.h"
#include "economy/record/statistics_manager.h"
#include "economy/upgrades/upgrade_manager.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/camera/camera_controller.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/tutorial_popup_animation_info.h"
#include "gameplay/tutorial_sub_screen.h"

template struct Registered<TutorialManager>;

namespace {
// What tells that the lesson of an obstacle was watched; null for what has none.
const char* ShownKey(TutorialType type) {
  using enum TutorialType;
  switch (type) {
    case Elk:
      return "is_elk_tutorial_finished";
    case Mushroom:
      return "is_mushroom_tutorial_finished";
    case KillerWhale:
      return "is_swimming_killer_whale_tutorial_finished";
    case Snowman:
      return "is_ice_hill_tutorial_finished";
    case Archer:
      return "is_ice_archer_tutorial_finished";
    case WalrusSeal:
      return "is_walrus_and_seal_tutorial_finished";
    default:
      return nullptr;
  }
}
}  // namespace

void TutorialManager::Construct(Services& services) { cheats_ = services.Find<ICheatsService>(); }

void TutorialManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  Listen(TutorialPopupAnimationInfo::OnAnimationCycleEnded, [](TutorialType type) {
    // Stored on this event and not when the popup opens, so IsTutorialAniamtionAvailable stays
    // true until the event comes.
    if (const char* key = ShownKey(type)) CustomPrefs::SetBool(key, true);
  });
  Listen(GameManager::OnGamePreLoad, &TutorialManager::RecalculateActiveTutorials);
  Listen(GameManager::OnGameRestart, &TutorialManager::EndFreezes);
  Listen(UpgradeManager::OnUpgradeLeveledUp, [this](UpgradeType) {
    if (isUpgradeTutorialActive_) FinishUpgradeTutorial();
  });
  Listen(Level::OnLevelStateChanged, [this](LevelState state, Vec2) { Level_OnLevelStateChanged(state); });
  Listen(BeatingCharacter::OnBeat, [this] {  // the bat is through, however it was started
    // Without this a countdown still running would slow the game after the hit.
    timeToHitFreeze_ = 0;
    SetHitTutorialFreeze(false);
  });
  Listen(FlyingCharacter::OnFlyingCharacterStateChanged, [this](FlyingCharacter&, FlyingCharacterState state) {
    using enum FlyingCharacterState;
    // Only the freeze ends here; isAbilityTutorialFreezeWasActivated_ stays set, so the dash
    // remains available.
    if (isAbilityTutorialFreezeActive_ && (state == Swimming || state == Rolling || state == DeathSliding))
      SetAbilityTutorialFreeze(false);
  });
  Listen(GameScreenEvents::OnMainButtonClicked, &TutorialManager::GameScreen_OnMainButtonClicked);
  Listen(GUIScreen::OnHide, &TutorialManager::GUIScreen_OnHide);
  Listen(StatisticsManager::OnMissCountChanged, &TutorialManager::StatisticsManager_OnMissCountChanged);
}

// ---- which lesson it is ----

void TutorialManager::RecalculateActiveTutorials() {
  // Starts from none and activates the first lesson not yet stored as finished, in the order hit,
  // dash, second hit, upgrade. With the hit stored and the dash not, only the dash is active; with
  // all four stored, none is.
  isHitTutorialActive_ = isAmazingHitTutorialActive_ = false;
  isRizadoZivevAbilityTutorialActive_ = isUpgradeTutorialActive_ = false;
  if (!isHitTutorialFinished_) {
    isHitTutorialActive_ = true;
  } else if (!isRizadoZivevAbilityTutorialFinished_) {
    SetAbilityTutorialFreeze(false);
    isAbilityTutorialFreezeWasActivated_ = false;
    isRizadoZivevAbilityTutorialActive_ = true;
  } else if (!isAmazingHitTutorialFinished_) {
    // Both flags are set, so the code for the first hit serves the second too. Whoever must tell
    // them apart has to test the amazing one first, as ActiveLesson and EndMatch do.
    isHitTutorialActive_ = isAmazingHitTutorialActive_ = true;
  } else if (!isUpgradeTutorialFinished_) {
    isUpgradeTutorialActive_ = true;
  }
}

bool TutorialManager::IsAnyTutorialActive() const {
  // The freeze is counted as well because the cheat can cause it with no lesson active.
  return isHitTutorialActive_ || isAmazingHitTutorialActive_ || isUpgradeTutorialActive_ ||
         isRizadoZivevAbilityTutorialActive_ || isHitTutorialFreezeActive_;
}
Lesson TutorialManager::ActiveLesson() const {
  if (isRizadoZivevAbilityTutorialActive_) return Lesson::Dash;
  if (isAmazingHitTutorialActive_) return Lesson::IdealHit;
  return isHitTutorialActive_ ? Lesson::Hit : Lesson::None;
}
bool TutorialManager::IsAbilityAvailable() const {
  // During the dash lesson the ability opens with the first freeze, even though the lesson is not
  // finished; afterwards the stored flag alone is enough.
  return (isRizadoZivevAbilityTutorialFinished_ && !isRizadoZivevAbilityTutorialActive_) ||
         isAbilityTutorialFreezeWasActivated_;
}

void TutorialManager::FinishAbilityTutorial() {
  if (!isRizadoZivevAbilityTutorialFinished_) isRizadoZivevAbilityTutorialFinished_ = true;
}
void TutorialManager::FinishUpgradeTutorial() {
  isUpgradeTutorialActive_ = false;
  // Stored before the event is raised, so listeners already see the upgrades as available.
  isUpgradeTutorialFinished_ = true;
  OnUpgradeTutorialFinished.Raise();
  RecalculateActiveTutorials();
}

void TutorialManager::StatisticsManager_OnMissCountChanged(int missCount) {
  if (missCount >= minMissCountForHitTutorial &&
      StatisticsManager::Instance()->MatchesCount() <= matchNumberForHitTutorialFinish)
    RecalculateActiveTutorials();
  // Lets SetHitTutorialFreeze return to full speed at once; the next WaitingKick state clears it.
  isMissed_ = true;
}
void TutorialManager::GUIScreen_OnHide(GUIScreen& screen) {
  const auto statistics = StatisticsManager::Instance();
  if (screen.screenType == GUIScreenType::Menu && statistics->MatchesCount() <= maxMatchesCountForUpgradeTutorial &&
      statistics->UpgradesSkippedCount >= minSkippedUpgradesForUpgradeTutorial)
    RecalculateActiveTutorials();
}

// ---- the moment to hit ----

bool TutorialManager::IsHitFreezeWanted() const {
  return isRizadoZivevAbilityTutorialActive_ || isHitTutorialActive_ ||
         (cheats_ && cheats_->IsEnabled(CheatType::IsAlwaysFreeze));
}

void TutorialManager::Level_OnLevelStateChanged(LevelState state) {
  // Every change of state disarms the countdown, and only WaitingKick arms it again.
  timeToHitFreeze_ = 0;
  if (state == LevelState::WaitingKick && IsHitFreezeWanted()) {
    timeToHitFreeze_ = hitTutorialSecondsBeforeFreezeJump;
    isMissed_ = false;
  }
  if (state == LevelState::Finish) EndMatch();
}

void TutorialManager::Tick(float dt) {
  if (timeToHitFreeze_ <= 0) return;
  timeToHitFreeze_ -= dt;
  // Reached once per countdown, since the first line returns from then on. With 1 second and steps
  // of 0.016 it is the 63rd step.
  if (timeToHitFreeze_ <= 0) SetHitTutorialFreeze(true);
}

void TutorialManager::EndMatch() {
  // The freeze is lifted before the lesson flags change, because CurrentHitTutorialInfo chooses
  // its durations by them.
  if ((isRizadoZivevAbilityTutorialActive_ || isHitTutorialActive_) &&
      StatisticsManager::Instance()->MatchesCount() >= matchNumberForHitTutorialStart)
    SetHitTutorialFreeze(false);
  // Covers a dash lesson that StopRizadoZivevAbilityMiniHelp left unfinished when it took the
  // ability away again.
  if (canFinishRizadoZivevAbilityTutorial_) FinishAbilityTutorial();
  if (isAmazingHitTutorialActive_)
    isAmazingHitTutorialFinished_ = true;
  else if (isHitTutorialActive_)
    isHitTutorialFinished_ = true;
  RecalculateActiveTutorials();
}

void TutorialManager::SetHitTutorialFreeze(bool isActive) {
  // A repeated call changes nothing. After a tap the freeze is already off when OnBeat asks for
  // the same, so the easing is not started twice.
  if (isActive == std::exchange(isHitTutorialFreezeActive_, isActive)) return;
  const auto game = GameManager::Instance();
  const HitTutorialInfo& info = CurrentHitTutorialInfo();
  // With the default values time goes from 1 to 0.1 within 0.1 seconds and eases back within 0.2;
  // after a miss it is 1 at once.
  if (isActive)
    game->ChangeTimeScale(1, info.timeScale, info.timeScaleDecreasingDuration);
  else if (isMissed_)
    game->ChangeTimeScale(1);
  else
    game->ChangeTimeScale(Clock::Main().BaseScale(), 1, info.timeScaleIncreasingDuration);
  if (auto* tutorial = Tutorial()) tutorial->EnableKickTutorial(isActive);
}

void TutorialManager::GameScreen_OnMainButtonClicked() {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (!isHitTutorialFreezeActive_ || !IsHitFreezeWanted() || !level ||
      level->CurrentLevelState() != LevelState::WaitingKick)
    return;
  // Lifted before the beat, so the bat does not start under the slowed time's flag and OnBeat
  // finds nothing left to do.
  SetHitTutorialFreeze(false);
  level->ForceBeat();
}

// ---- the moment to dash ----

void TutorialManager::SetAbilityTutorialFreeze(bool isActive) {
  const bool wasActive = std::exchange(isAbilityTutorialFreezeActive_, isActive);
  // The camera may be absent; the time scale and the hint are changed all the same.
  if (const auto camera = CameraController::InstanceIfExist()) {
    camera->IsFlyingZoomingAvailable = !isActive;
    // Only the end of a real freeze turns the camera back, since RecalculateActiveTutorials also
    // passes false when nothing was frozen.
    if (wasActive && !isActive) camera->LookBack();
  }
  GameManager::Instance()->ChangeTimeScale(isActive ? 0 : 1);
  if (auto* tutorial = Tutorial()) tutorial->EnableAbilityTutorial(isActive);
}
void TutorialManager::StartRizadoZivevAbilityMiniHelp(Vec2 place) {
  // Set first, so the dash is already available when the game stops and the hint appears.
  isAbilityTutorialFreezeWasActivated_ = true;
  SetAbilityTutorialFreeze(true);
  if (const auto camera = CameraController::InstanceIfExist()) camera->LookAt(place);
}
void TutorialManager::StopRizadoZivevAbilityMiniHelp(bool canDisableAbility) {
  // With canDisableAbility false the lesson is stored now and the dash stays available. With true
  // the dash is withdrawn, unless it can be used by the stored flag, and EndMatch stores the
  // lesson.
  canFinishRizadoZivevAbilityTutorial_ = true;
  if (!canDisableAbility) FinishAbilityTutorial();
  isAbilityTutorialFreezeWasActivated_ = !canDisableAbility;
  SetAbilityTutorialFreeze(false);
}

void TutorialManager::EndFreezes() {
  timeToHitFreeze_ = 0;
  isMissed_ = true;  // no ease: the next run begins at full speed
  SetHitTutorialFreeze(false);
  // Unlike the hit freeze this setter has no early return, so the check keeps a restart from
  // setting the time scale and camera without need.
  if (isAbilityTutorialFreezeActive_) SetAbilityTutorialFreeze(false);
}

// ---- on the screen ----

TutorialSubScreen* TutorialManager::Tutorial() const {
  const auto* screen = GUIScreenManager::Instance()->ScreenByType(GUIScreenType::Game);
  // Inactive nodes are searched too, so a hint screen that is switched off is still found.
  return screen ? screen->GetNode().GetInChildren<TutorialSubScreen>(Node::Inactive::Include) : nullptr;
}

bool TutorialManager::IsTutorialAniamtionAvailable(TutorialType type) const {
  const char* key = ShownKey(type);
  // A type without a key has nothing stored and therefore counts as not shown every time.
  return !key || !CustomPrefs::GetBool(key);
}
void TutorialManager::ShowAnimationPopupByType(TutorialType type) {
  if (type == TutorialType::None) return;
  // Set before the popup is requested, so CurrentTutorialType already names this one while it
  // opens.
  currentTutorialType_ = type;
  GUIPopupManager::Instance()->ShowPopup(GUIPopupType::Tutorial, "show_tutorial_" + NameOf(type),
                                         {.isDuplicationAllowed = true});
}
