#pragma once
#include "ui/screens/gui_screen.h"

// The screen of a running match; its whole surface is the button that jumps, bats and dashes.
class GameScreen : public GUIScreen {
 public:
  static inline Event<> OnMainButtonClicked, OnMainButtonReleased;
  REFLECT(GameScreen)
};
