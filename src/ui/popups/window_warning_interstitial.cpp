/*
 * Pauses the game before it shows itself. The ok button closes the popup and then ends the pause,
 * under the same pointer.
 */
#include "ui/popups/window_warning_interstitial.h"

#include "gameplay/game_manager.h"

template struct Registered<WindowWarningInterstitial>;

void WindowWarningInterstitial::Show(const ShowRequest& request) {
  GameManager::Instance()->PauseGame(true, this);
  GUIPopup::Show(request);
}
void WindowWarningInterstitial::OnEnable() {
  GUIPopup::OnEnable();
  Listen(okButton->clicked, [this] {
    CloseButton_OnClick();
    GameManager::Instance()->PauseGame(false, this);
  });
}
