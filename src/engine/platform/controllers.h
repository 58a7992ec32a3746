#pragma once
#include <SDL.h>

#include <map>
#include <memory>

#include "engine/platform/input.h"

// Game controllers, as keys: stick and cross are the arrows, the first button is Enter, the second Escape.
class Controllers {
 public:
  Controllers() { SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); }  // without it there are none
  void Raise(const SDL_Event& event);

 private:
  void OnStick(SDL_GameControllerAxis axis, float deflection);
  using Handle = std::unique_ptr<SDL_GameController, decltype(&SDL_GameControllerClose)>;
  std::map<SDL_JoystickID, Handle> open_;
  Vec2 stick_;
  bool isNeutral_ = true;
};
