#pragma once
#include "core/gui/gui_screen.h"
#include "core/gui/tweens.h"

// Covers the interface while the player has to wait. He can't do anything until it hides.
class LoadingScreen : public GUIScreen {
 public:
  REFLECT(LoadingScreen, _backgroundTweenColor)
  using GUIScreen::Hide;
  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;

 private:
  Ref<TweenColor> _backgroundTweenColor;
};

// Through the GUIScreenManager, which needs a template of the type Loading.
void ShowLoadingScreen(const Component& sender, bool isShown, const std::string& reason);
