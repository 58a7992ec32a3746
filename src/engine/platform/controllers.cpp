/*
 * Turns SDL's controller events into the key events that a keyboard raises, so listeners of
 * Input::key need no code of their own for controllers. Raise opens a controller when it is
 * plugged in, drops its handle when it goes, and passes buttons on as separate press and release.
 * Stick movements go to OnStick, which remembers the last deflection and sends press and release
 * together. All controllers share that one stick state.
 */
#include "engine/platform/controllers.h"

namespace {
Key KeyOf(Uint8 button) {
  switch (button) {
    case SDL_CONTROLLER_BUTTON_A:
      return Key::Enter;
    case SDL_CONTROLLER_BUTTON_B:
      return Key::Escape;
    case SDL_CONTROLLER_BUTTON_DPAD_LEFT:
      return Key::Left;
    case SDL_CONTROLLER_BUTTON_DPAD_RIGHT:
      return Key::Right;
    case SDL_CONTROLLER_BUTTON_DPAD_UP:
      return Key::Up;
    case SDL_CONTROLLER_BUTTON_DPAD_DOWN:
      return Key::Down;
    default:
      return Key::Other;
  }
}
}  // namespace

bool Input::HasController() {
  for (int i = 0; i < SDL_NumJoysticks(); ++i)
    if (SDL_IsGameController(i)) return true;
  return false;
}

void Controllers::Raise(const SDL_Event& event) {
  switch (event.type) {
    // Here `which` is a device index, but on removal it is an instance id. The map is therefore
    // keyed by the id asked from the opened joystick.
    case SDL_CONTROLLERDEVICEADDED:
      if (Handle controller(SDL_GameControllerOpen(event.cdevice.which), &SDL_GameControllerClose); controller)
        open_.emplace(SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller.get())), std::move(controller));
      break;
    case SDL_CONTROLLERDEVICEREMOVED:
      // Erasing the entry closes the controller through its handle.
      open_.erase(event.cdevice.which);
      break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      Input::key.Raise({.key = KeyOf(event.cbutton.button), .down = event.type == SDL_CONTROLLERBUTTONDOWN});
      break;
    case SDL_CONTROLLERAXISMOTION:
      OnStick(static_cast<SDL_GameControllerAxis>(event.caxis.axis), static_cast<float>(event.caxis.value) / 32768);
      break;
    default:
      break;
  }
}

// One arrow for each time that the stick leaves its middle.
void Controllers::OnStick(SDL_GameControllerAxis axis, float deflection) {
  constexpr float kThreshold = 0.5f;
  if (axis == SDL_CONTROLLER_AXIS_LEFTX) stick_.x = deflection;
  // SDL counts this axis downwards, so the sign is turned to make y point up.
  if (axis == SDL_CONTROLLER_AXIS_LEFTY) stick_.y = -deflection;
  const bool isNeutral = stick_.Length() < kThreshold;
  // Goes on only when the stick has just left neutral. At x 0.6 and y 0.2 the length is about
  // 0.63, so one Right is sent; pushing on to 0.9 sends nothing more until the length has dropped
  // below 0.5.
  if (std::exchange(isNeutral_, isNeutral) == isNeutral || isNeutral) return;
  const bool isUpright = std::abs(stick_.y) > std::abs(stick_.x);
  const Key key = isUpright ? (stick_.y > 0 ? Key::Up : Key::Down) : (stick_.x > 0 ? Key::Right : Key::Left);
  Input::key.Raise({.key = key});
  Input::key.Raise({.key = key, .down = false});
}
