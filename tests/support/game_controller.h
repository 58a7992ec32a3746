/*
 * Attaches a virtual SDL controller for the object's lifetime and keeps the strongest rumble sent
 * to it.
 */
#pragma once
#include <SDL.h>

// A game controller is plugged in while this lives, and notes how strongly it shakes.
class GameController {
 public:
  GameController() {
    // Lets input count even when no window has the focus.
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    SDL_VirtualJoystickDesc made{};
    made.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    made.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    made.naxes = SDL_CONTROLLER_AXIS_MAX;
    made.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
    // SDL hands this pointer back to Rumble, so the object must stay where it is.
    made.userdata = this;
    made.Rumble = [](void* self, Uint16 strong, Uint16) {
      // Keeps the maximum of the first motor; the second is ignored.
      static_cast<GameController*>(self)->strongest = std::max(static_cast<GameController*>(self)->strongest, strong);
      return 0;
    };
    index_ = SDL_JoystickAttachVirtualEx(&made);
  }
  ~GameController() { SDL_JoystickDetachVirtual(index_); }
  GameController(const GameController&) = delete;
  GameController& operator=(const GameController&) = delete;

  Uint16 strongest = 0;

 private:
  int index_ = -1;
};
