/*
 * A click on the menu's open area starts a game through GameManager.
 */
#include "ui/screens/menu_screen.h"

#include "app/game/game_manager.h"

template struct Registered<MenuScreen>;

void MenuScreen::OnCreate() {
  Listen(startButtonPointer->PointerClick, [] { GameManager::Instance()->StartGame(false); });
}
