/*
 * Plays a background tween forward when the screen shows and back when it hides; the free function
 * goes through the screen manager and switches input by sender, so both of its calls need the same
 * one.
 */
#include "toolkit/gui/loading_screen.h"

#include "core/gui/gui_manager.h"
#include "core/gui/gui_screen_manager.h"

template struct Registered<LoadingScreen>;

void LoadingScreen::Show(const ShowRequest& request) {
  // The request is const, so a copy takes the wrapped callback.
  auto shown = request;
  shown.onFinished = [this, onFinished = request.onFinished](GUIControl* control) {
    GUIManager::InputDisable(this);  // other screens are free to use from here on
    if (onFinished) onFinished(control);
  };
  GUIScreen::Show(shown);
  _backgroundTweenColor->Play(true);
}
void LoadingScreen::Hide(const HideRequest& request) {
  _backgroundTweenColor->Play(false);
  GUIScreen::Hide(request);
}

void ShowLoadingScreen(const Component& sender, bool isShown, const std::string& reason) {
  if (isShown) {
    GUIManager::InputDisable(&sender);
    GUIScreenManager::Instance()->ShowScreen(GUIScreenType::Loading, reason);
  } else {
    GUIScreenManager::Instance()->HideScreen(GUIScreenType::Loading, {}, {});
    GUIManager::InputEnable(&sender);
  }
}
