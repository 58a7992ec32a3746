/*
 * Passes taps on the main button to the current level while that level is in its whacking state,
 * and shows a small help to players with few matches. The help goes away when a whack leaves the
 * penguin gone, or together with the screen. Going back leads to the menu and restarts the game.
 */
#include "ui/screens/whack_a_mole_screen.h"

#include "core/gui/gui_screen_manager.h"
#include "economy/record/statistics_manager.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/batter/beating_character.h"
#include "gameplay/level/levels_manager.h"

template struct Registered<WhackAMoleScreen>;

void WhackAMoleScreen::OnEnable() {
  Listen(mainButton->clicked, [] {
    const auto level = LevelsManager::Instance()->CurrentLevel();
    if (level && level->CurrentLevelState() == LevelState::WhackAMole) level->WhackAMole();
  });
  Listen(BeatingCharacter::OnWhack, [this] {  // nothing is left to tap
    const auto level = LevelsManager::Instance()->CurrentLevel();
    if (level && level->GetWhacking().IsPenguinGone() && !miniHelpControl->IsHidden()) miniHelpControl->Hide();
  });
}

void WhackAMoleScreen::Show(const ShowRequest& request) {
  GUIScreen::Show(request);
  miniHelpControl->HideImmediately();
  // The limit is inclusive: with the default of 9, a player with 9 matches still sees the help and
  // one with 10 doesn't.
  if (StatisticsManager::Instance()->MatchesCount() <= maxMatchNumberWithMiniHelp)
    miniHelpControl->Show(request.showReason);
}
void WhackAMoleScreen::Hide(const HideRequest& request) {
  if (!miniHelpControl->IsHidden()) miniHelpControl->Hide();
  GUIScreen::Hide(request);
}

void WhackAMoleScreen::ApplyBackAction() {
  GUIScreenManager::Instance()->HideCurrentAndShow(GUIScreenType::Menu, "click_back",
                                                   [](GUIControl*) { GameManager::Instance()->RestartGame(); },
                                                   {.isNeedSwitchPlane = true});
}
