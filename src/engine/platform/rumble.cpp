/*
 * Finds a controller that has rumble and runs both of its motors at one strength for a time. Each
 * call goes through Current, which keeps its find open until that is unplugged and then searches
 * again.
 */
#include "engine/platform/rumble.h"

#include <SDL.h>

namespace {
using Controller = std::unique_ptr<SDL_GameController, decltype(&SDL_GameControllerClose)>;

// The first that can shake; it may be unplugged and another come.
SDL_GameController* Current() {
  static Controller current(nullptr, &SDL_GameControllerClose);
  if (!SDL_WasInit(SDL_INIT_GAMECONTROLLER)) return nullptr;
  // Takes in what was plugged or unplugged since the last call, before the checks below.
  SDL_GameControllerUpdate();
  if (current && SDL_GameControllerGetAttached(current.get())) return current.get();
  current.reset();
  for (int i = 0; i < SDL_NumJoysticks() && !current; ++i) {
    if (!SDL_IsGameController(i)) continue;
    current.reset(SDL_GameControllerOpen(i));
    if (!SDL_GameControllerHasRumble(current.get())) current.reset();
  }
  return current.get();
}
}  // namespace

bool Rumble::IsAvailable() { return Current() != nullptr; }
void Rumble::Play(float strength, float seconds) {
  // Strength has to stay within 0 to 1 to fit sixteen bits: 0.5 gives 32767.
  const auto motor = static_cast<Uint16>(strength * 0xFFFF);
  if (auto* controller = Current())
    SDL_GameControllerRumble(controller, motor, motor, static_cast<Uint32>(seconds * 1000));
}
