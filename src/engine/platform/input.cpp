#include "engine/platform/input.h"

#include <SDL_video.h>

void Input::Point(const PointerEvent& event) {
  if (event.id == 0) {
    pointerPosition = event.position;
    if (event.phase != PointerPhase::Move) pointerDown = event.phase == PointerPhase::Down;
  }
  pointer.Raise(event);
}

void Screen::SetAlwaysOn(bool on) {
  if (on)
    SDL_DisableScreenSaver();
  else
    SDL_EnableScreenSaver();
}
