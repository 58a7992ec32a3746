/*
 * Sends hand-made SDL events through a running Application without a visible window and compares
 * what the input subscribers hear. The fixture starts the application, drops the events that its
 * start left in SDL's queue, and writes each pointer or key event down as a line of text. After
 * pushes events, lets one step handle them and hands back the lines gathered. The last test calls
 * Run instead and ends it from within a step.
 */
#include <cstdlib>

#include "engine/platform/app_events.h"
#include "engine/platform/application.h"
#include "engine/platform/input.h"

namespace {
class WindowTest : public testing::Test {
 protected:
  WindowTest() {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);  // a window that nobody sees
    // Built in the constructor's body because SDL looks up the driver when its video starts, so
    // setenv has to come first.
    application_.emplace(Application::Options{.width = 200, .height = 100, .steps = 600});
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    pointer_ = Input::pointer.Subscribe([this](const PointerEvent& e) {
      heard_.push_back(fmt::format("{}{} {} {}", NameOf(e.phase), e.id, e.position.x, e.position.y));
    });
    key_ = Input::key.Subscribe([this](const KeyEvent& e) {
      heard_.push_back(fmt::format("{}{}{}", e.shift ? "shift " : "", NameOf(e.key), e.down ? "" : " up"));
    });
  }
  std::vector<std::string> After(const std::vector<SDL_Event>& events) {
    for (SDL_Event event : events) SDL_PushEvent(&event);
    application_->Step();
    // Leaves heard_ empty, so that the next call answers for its own events alone.
    return std::exchange(heard_, {});
  }
  static SDL_Event Mouse(Uint32 type, int x, int y, Uint8 button = SDL_BUTTON_LEFT) {
    SDL_Event event{.type = type};
    if (type == SDL_MOUSEMOTION) {
      event.motion.x = x;
      event.motion.y = y;
    } else {
      event.button.x = x;
      event.button.y = y;
      event.button.button = button;
    }
    return event;
  }
  static SDL_Event Finger(Uint32 type, SDL_FingerID id, float x, float y) {
    SDL_Event event{.type = type};
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    return event;
  }
  static SDL_Event Press(SDL_Keycode code, bool isRepeat = false, Uint16 mod = 0) {
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.sym = code;
    event.key.keysym.mod = mod;
    event.key.repeat = isRepeat;
    return event;
  }
  static SDL_Event LostFocus() {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    return event;
  }
  using Lines = std::vector<std::string>;
  std::optional<Application> application_;
  // Members are destroyed in reverse order: the subscriptions, whose callbacks write here, go
  // before this list does.
  Lines heard_;
  Subscription pointer_, key_;
};

TEST_F(WindowTest, MouseAndFingersPoint) {
  Screen::size = {400, 200};  // two pixels for each unit of the window
  // SDL counts y from the top and the game from the bottom: (10, 10) becomes 10 * 2 = 20 and (100
  // - 10) * 2 = 180. The right button gives no line.
  EXPECT_EQ(After({Mouse(SDL_MOUSEMOTION, 10, 10), Mouse(SDL_MOUSEBUTTONDOWN, 10, 10),
                   Mouse(SDL_MOUSEBUTTONDOWN, 10, 10, SDL_BUTTON_RIGHT)}),
            (Lines{"Move0 20 180", "Down0 20 180"}));
  EXPECT_TRUE(Input::pointerDown);
  EXPECT_EQ(After({Mouse(SDL_MOUSEBUTTONUP, 20, 100)}), Lines{"Up0 40 0"});
  EXPECT_FALSE(Input::pointerDown);

  // Fingers come as fractions of the window and get the lowest free number: 888 stays 1 after 777
  // has gone, and 999 below takes over 0.
  EXPECT_EQ(After({Finger(SDL_FINGERDOWN, 777, 0, 0), Finger(SDL_FINGERDOWN, 888, 1, 1),
                   Finger(SDL_FINGERUP, 777, 0, 0.5f), Finger(SDL_FINGERMOTION, 888, 0.5f, 0.5f)}),
            (Lines{"Down0 0 200", "Down1 400 0", "Up0 0 100", "Move1 200 100"}));
  // Losing the focus cancels both fingers where they were last seen, so the later lift of 888 is
  // not heard.
  EXPECT_EQ(After({Finger(SDL_FINGERDOWN, 999, 0, 0), LostFocus(), Finger(SDL_FINGERUP, 888, 0, 0)}),
            (Lines{"Down0 0 200", "Cancel0 0 200", "Cancel1 200 100"}));
}

TEST_F(WindowTest, HeldKeysRepeatOnlyWhereItHelps) {
  EXPECT_EQ(After({Press(SDLK_LEFT), Press(SDLK_LEFT, true), Press(SDLK_ESCAPE), Press(SDLK_ESCAPE, true),
                   Press(SDLK_TAB, false, KMOD_LSHIFT), Press(SDLK_KP_ENTER)}),
            (Lines{"Left", "Left", "Escape", "shift Tab", "Enter"}));
}

TEST_F(WindowTest, ClosingItEndsTheGame) {
  bool isQuitting = false;
  const auto quitting = AppEvents::quitting.Subscribe([&] { isQuitting = true; });
  int steps = 0;
  const auto step = application_->GetWorld().endOfStep.Subscribe([&] {
    if (++steps != 3) return;
    SDL_Event event{.type = SDL_QUIT};
    SDL_PushEvent(&event);
  });
  EXPECT_EQ(application_->Run(), 0);
  EXPECT_TRUE(isQuitting);
  // Far below the 600 steps of the options, so it was the quit event of the third step that ended
  // the run.
  EXPECT_LT(steps, 10);
}
}  // namespace
