#pragma once
#include "engine/scene/event.h"

// What the desktop tells the program.
struct AppEvents {
  static inline Event<bool> focusChanged;  // the window has the keyboard
  static inline Event<bool> pauseChanged;  // true: minimised, or about to end
  static inline Event<> quitting;          // the last chance to store something
};
