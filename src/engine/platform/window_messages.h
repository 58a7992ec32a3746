#pragma once
#include <SDL.h>

#include <map>

#include "engine/platform/controllers.h"

// Raises what came in through the window as the events of Input.
class WindowMessages {
 public:
  explicit WindowMessages(SDL_Window& window);
  void Raise();

 private:
  void Raise(const SDL_Event& event);
  void OnPointer(PointerPhase phase, Vec2 share, int id);
  void OnMouse(PointerPhase phase, int x, int y);
  void OnFinger(PointerPhase phase, const SDL_TouchFingerEvent& finger);
  void LetGo();

  SDL_Window& window_;
  Controllers controllers_;
  std::map<SDL_FingerID, int> fingers_;
  std::map<int, Vec2> pressed_;
};
