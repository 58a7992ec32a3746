/*
 * Decides when the hint to tap is seen, from the level's state, the upgrade tutorial and the
 * announcer. Entering the menu, or waiting for a jump from elsewhere, resets it; a kick, a flight
 * or the mole game hides it. A reset shows it at once or after a delay, and the finger follows
 * with a delay of its own.
 */
#include "ui/screens/tap_hint.h"

#include "core/gui/gui_screen_manager.h"
#include "core/scheduling/scheduler.h"
#include "economy/record/statistics_manager.h"
#include "gameplay/level/level.h"
#include "gameplay/tutorial_manager.h"
#include "ui/screens/universal_screen.h"

template struct Registered<TapHint>;

void TapHint::OnEnable() {
  Listen(Level::OnLevelStateChanged, [this](LevelState state, Vec2) { Level_OnLevelStateChanged(state); });
  Listen(TutorialManager::OnUpgradeTutorialFinished, [this] { EnableMiniHelp(true); });
  Listen(announcerScreen->AnnouncerShown, [this] {
    if (state_ == LevelState::MainMenu) EnableMiniHelp(false);
  });
  Listen(announcerScreen->AnnouncerHidden, [this] {
    if (state_ == LevelState::MainMenu) EnableMiniHelp(true);
  });
}

void TapHint::Level_OnLevelStateChanged(LevelState state) {
  const LevelState before = state_;
  // From the menu to the waiting jump nothing is reset: a hint that is up, or its pending delay,
  // carries over.
  if (state == LevelState::MainMenu || (state == LevelState::WaitingJump && before != LevelState::MainMenu))
    ResetMiniHelp();
  if (state == LevelState::WaitingKick || state == LevelState::Flying || state == LevelState::WhackAMole)
    EnableMiniHelp(false);
  state_ = state;
}

void TapHint::ResetMiniHelp() {
  miniHelpControl->HideImmediately();
  UniversalScreen::OnTapToStartVisibilityChanged.Raise(false);
  const bool isTutorial = TutorialManager::Instance()->IsUpgradeTutorialActive();
  // With the default of 3, match counts 0, 1 and 2 show the hint at once. An active upgrade
  // tutorial keeps it hidden until OnUpgradeTutorialFinished.
  if (isTutorial || StatisticsManager::Instance()->MatchesCount() < matchesCountBeforeMiniHelpAppear)
    return EnableMiniHelp(!isTutorial);
  Scheduler::Instance().CallMethodWithDelay(
      this,
      [this] {
        const bool isWaiting = state_ == LevelState::MainMenu || state_ == LevelState::WaitingJump;
        if (isWaiting) EnableMiniHelp(true);  // else the player was faster
      },
      delayBeforeAnimationAppear);
}

bool TapHint::IsTrade(GUIScreenType type) {
  return type == GUIScreenType::Exchanger || type == GUIScreenType::ExchangeTutorialScreen;
}
void TapHint::EnableMiniHelp(bool isEnabled) {
  // Only showing is refused during a trade; hiding still goes through.
  if (isEnabled && IsTrade(GUIScreenManager::Instance()->LastActiveScreenType())) return;
  if (!isEnabled) {
    // A hint that is already hidden raises no second event.
    if (miniHelpControl->IsHidden()) return;
    miniHelpControl->Hide();
    UniversalScreen::OnTapToStartVisibilityChanged.Raise(false);
    return;
  }
  fingerAnimation->SetActive(false);
  if (!announcerScreen->IsAnnouncerShowing())
    Scheduler::Instance().CallMethodWithDelay(
        this, [this] { fingerAnimation->SetActive(true); }, delayBeforeFingerAppear);
  if (state_ == LevelState::WaitingKick) return;
  miniHelpControl->ShowImmediately("tap_to_start_visible");
  UniversalScreen::OnTapToStartVisibilityChanged.Raise(true);
}

void TapHint::SwitchOff() {
  miniHelpControl->GetNode().SetActive(false);
  UniversalScreen::OnTapToStartVisibilityChanged.Raise(false);
}
