/*
 * Declares the screen whose button whacks the penguin and whose small help comes and goes with it.
 */
#pragma once
#include "core/gui/gui_screen.h"
#include "engine/ui/button.h"
#include "ui/screens/gui_screen_back_button.h"

// After a missed kick: a tap anywhere whacks the penguin.
class WhackAMoleScreen : public GUIScreen, public IGUIScreenBackButton {
 public:
  REFLECT(WhackAMoleScreen, mainButton, maxMatchNumberWithMiniHelp, miniHelpControl)
  using GUIScreen::Hide;
  using GUIScreen::Show;
  // The using lines above keep the base's other overloads of Show and Hide visible, which these
  // overrides would hide.
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void ApplyBackAction() override;
  void OnEnable() override;

 private:
  Ref<Button> mainButton;
  int maxMatchNumberWithMiniHelp = 9;
  Ref<GUIControl> miniHelpControl;
};
