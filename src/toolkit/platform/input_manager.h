#pragma once
#include <SDL.h>

#include <functional>

#include "engine/scene/event.h"

// Tells when all keys of a combination are held down. It looks whenever it is asked, which should be once a frame.
class InputManager {
 public:
  explicit InputManager(std::vector<SDL_Scancode> combination) : combination_(std::move(combination)) {}
  Event<> CombinationClicked;
  std::function<bool(SDL_Scancode)> isHeld = [](SDL_Scancode key) { return SDL_GetKeyboardState(nullptr)[key] != 0; };

  void HandleInput() {
    if (std::ranges::all_of(combination_, isHeld)) CombinationClicked.Raise();
  }

 private:
  std::vector<SDL_Scancode> combination_;
};
