/*
 * Drains SDL's event queue and raises what it finds as Input events. Mouse and fingers meet in
 * OnPointer as shares of the window, and there become Screen positions under small pointer ids.
 * pressed_ remembers where each pointer that is down was last, so that losing the focus can cancel
 * it; fingers_ leads from SDL's finger ids to ours.
 */
#include "engine/platform/window_messages.h"

namespace {
Key KeyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_TAB:
      return Key::Tab;
    case SDLK_SPACE:
      return Key::Space;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_DELETE:
      return Key::Delete;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    default:
      return Key::Other;
  }
}
// A held key moves on through texts and buttons, but presses only once.
bool Repeats(Key key) { return key != Key::Escape && key != Key::Enter && key != Key::Space && key != Key::Other; }
}  // namespace

WindowMessages::WindowMessages(SDL_Window& window) : window_(window) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is no second mouse
}

// SDL_PeepEvents takes events off the queue but gathers no new ones, so they must have been pumped
// before.
void WindowMessages::Raise() {
  // All that the frame has fetched, but the wish to quit: that one is the application's.
  for (SDL_Event event; SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_QUIT + 1, SDL_LASTEVENT) > 0;) Raise(event);
}

void WindowMessages::Raise(const SDL_Event& event) {
  switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.button == SDL_BUTTON_LEFT) OnMouse(PointerPhase::Down, event.button.x, event.button.y);
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.button == SDL_BUTTON_LEFT) OnMouse(PointerPhase::Up, event.button.x, event.button.y);
      break;
    case SDL_MOUSEMOTION:
      OnMouse(PointerPhase::Move, event.motion.x, event.motion.y);
      break;
    case SDL_FINGERDOWN:
      OnFinger(PointerPhase::Down, event.tfinger);
      break;
    case SDL_FINGERMOTION:
      OnFinger(PointerPhase::Move, event.tfinger);
      break;
    case SDL_FINGERUP:
      OnFinger(PointerPhase::Up, event.tfinger);
      break;
    case SDL_MOUSEWHEEL:
      Input::scroll.Raise({Input::pointerPosition, {event.wheel.preciseX, event.wheel.preciseY}});
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
      const auto& pressed = event.key.keysym;
      const Key key = KeyOf(pressed.sym);
      // SDL sends KEYDOWN again while a key is held: a held Left passes each time, a held Enter
      // just once.
      if (event.key.repeat && !Repeats(key)) break;
      Input::key.Raise(
          {key, event.type == SDL_KEYDOWN, (pressed.mod & KMOD_SHIFT) != 0, (pressed.mod & KMOD_CTRL) != 0});
      break;
    }
    case SDL_TEXTINPUT:
      Input::text.Raise(event.text.text);
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) LetGo();
      break;
    default:
      controllers_.Raise(event);
      break;
  }
}

// The share of the window, from its upper left corner: its own units may be larger than pixels.
void WindowMessages::OnPointer(PointerPhase phase, Vec2 share, int id) {
  // SDL counts y downwards, Screen upwards: a share of 0.25 on a height of 1000 becomes 750.
  const Vec2 position{share.x * Screen::size.x, (1 - share.y) * Screen::size.y};
  // An Up without a known Down is dropped, such as one that arrives after LetGo has cancelled the
  // press.
  if (phase == PointerPhase::Up && pressed_.erase(id) == 0) return;
  // A hovering mouse moves without being recorded, else LetGo would cancel a press that never was.
  if (phase == PointerPhase::Down || pressed_.contains(id)) pressed_[id] = position;
  Input::Point({phase, position, id});
}
void WindowMessages::OnMouse(PointerPhase phase, int x, int y) {
  int width = 1, height = 1;
  SDL_GetWindowSize(&window_, &width, &height);
  OnPointer(phase,
            {static_cast<float>(x) / static_cast<float>(width), static_cast<float>(y) / static_cast<float>(height)}, 0);
}
void WindowMessages::OnFinger(PointerPhase phase, const SDL_TouchFingerEvent& finger) {
  if (phase == PointerPhase::Down) {
    // The lowest id that is not pressed: beside 0 and 2 a new finger gets 1.
    int id = 0;
    while (pressed_.contains(id)) ++id;
    fingers_[finger.fingerId] = id;
  }
  const auto found = fingers_.find(finger.fingerId);
  // After LetGo a finger still on the glass is unknown, and its moves are ignored until it comes
  // down anew.
  if (found == fingers_.end()) return;
  const int id = found->second;
  if (phase == PointerPhase::Up) fingers_.erase(found);
  OnPointer(phase, {finger.x, finger.y}, id);
}

// The window won't hear of the end of what was begun.
void WindowMessages::LetGo() {
  fingers_.clear();
  // pressed_ is emptied before the first Cancel goes out, so whoever handles it finds no stale
  // presses.
  for (const auto& [id, position] : std::exchange(pressed_, {})) Input::Point({PointerPhase::Cancel, position, id});
}
