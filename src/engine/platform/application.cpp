#include "engine/platform/application.h"

#include <signal.h>

#include <iostream>

#include "engine/audio/audio_output.h"
#include "engine/log.h"
#include "engine/math/random.h"
#include "engine/platform/app_events.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/preferences.h"
#include "engine/render/camera.h"
#include "engine/time/clock.h"
#include "engine/time/workers.h"
#include "engine/ui/canvas.h"

namespace {
volatile sig_atomic_t signalled = 0;

Key KeyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_ESCAPE:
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

[[noreturn]] void ShowHelp(const std::map<std::string, std::string>& gameSwitches, int result) {
  std::cout << "Switches:\n"
               "  --headless          no window, no sound card: runs as fast as it can\n"
               "  --screenshot FILE   a PNG of the last step\n"
               "  --steps N           end after N steps of 1/60 s\n"
               "  --script FILE       play taps and keys from a file\n"
               "  --seed N            fix every random draw\n"
               "  --size WxH          of the window or the picture\n"
               "  --data FOLDER       keep the player's records there\n"
               "  --measure           draw every step and tell how long it takes\n";
  for (const auto& [name, text] : gameSwitches) std::cout << fmt::format("  {:<19} {}\n", name, text);
  std::exit(result);
}
}  // namespace

Application::Options Application::ParseArguments(int count, char** arguments,
                                                 const std::map<std::string, std::string>& gameSwitches) {
  Options options;
  const std::vector<std::string> words(arguments + 1, arguments + count);
  for (std::size_t i = 0; i < words.size(); ++i) {
    const auto& word = words[i];
    const auto value = [&]() -> const std::string& {
      if (i + 1 < words.size()) return words[++i];
      std::cerr << word << " needs a value\n";
      ShowHelp(gameSwitches, 2);
    };
    const auto number = [&] {
      const auto& text = value();
      std::uint64_t result = 0;
      if (std::from_chars(text.data(), text.data() + text.size(), result).ptr == text.data() + text.size())
        return result;
      std::cerr << word << " needs a number\n";
      ShowHelp(gameSwitches, 2);
    };
    if (word == "--headless")
      options.headless = true;
    else if (word == "--measure")
      options.measure = true;
    else if (word == "--screenshot")
      options.screenshot = value();
    else if (word == "--script")
      options.script = value();
    else if (word == "--data")
      options.data = value();
    else if (word == "--steps")
      options.steps = number();
    else if (word == "--seed")
      options.seed = number();
    else if (word == "--size") {
      if (std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height) != 2 || options.width < 16 ||
          options.height < 16) {
        std::cerr << "--size needs a width and a height: 1280x720\n";
        ShowHelp(gameSwitches, 2);
      }
    } else if (const auto own = word.substr(0, word.find('=')); gameSwitches.contains(own)) {
      options.rest.push_back(word);
    } else {
      const bool isHelp = word == "--help" || word == "-h";
      if (!isHelp) std::cerr << "unknown switch " << word << "\n";
      ShowHelp(gameSwitches, isHelp ? 0 : 2);
    }
  }
  return options;
}

Application::Application(const Options& options) : options_(options) {
  if (!options.data.empty()) Files::SetDataFolder(options.data);
  if (options.seed || options.headless) Random::Seed(options.seed.value_or(1));
  if (!options.script.empty()) script_.emplace(options.script);
  for (const int number : {SIGTERM, SIGINT}) signal(number, [](int) { signalled = 1; });
  if (!options.headless || !options.screenshot.empty() || options.measure || script_)
    display_ =
        std::make_unique<Display>(Display::Options{options.title, options.width, options.height, options.headless});
  Screen::size = {static_cast<float>(options.width), static_cast<float>(options.height)};
  if (display_) Screen::size = display_->Size();
  if (!options.headless) AudioOutput::Main().OpenCard();
  world_ = std::make_unique<World>(services_);
  inputPhase_ = world_->input.Subscribe([this] {
    for (const auto& raise : std::exchange(input_, {})) raise();
  });
}
Application::~Application() = default;

void Application::Send(std::function<void()> input) { input_.push_back(std::move(input)); }

void Application::Step() {
  if (options_.headless) Workers::WaitAll();  // what was being loaded is there: two runs are the same
  if (script_) script_->Play(*this, steps_);
  world_->Step();
  ++steps_;
}

void Application::Draw() {
  const auto& cameras = Camera::All();
  Painter& painter = display_->Begin(cameras.empty() ? Color{0, 0, 0, 1} : cameras.front()->background);
  for (const Camera* camera : cameras) camera->Draw(painter);
  Canvas::DrawAll(painter);
}
void Application::SaveScreenshot(const std::string& file) {
  Draw();
  display_->Read().SavePng(file);
}

int Application::Run() {
  if (options_.headless)
    RunHeadless();
  else
    RunInWindow();
  Farewell();
  return 0;
}

void Application::RunHeadless() {
  double drawing = 0;
  while (!isEnding_ && !signalled && (!options_.steps || steps_ < *options_.steps)) {
    Step();
    if (!options_.measure) continue;
    const double start = Clock::Main().RealNow();
    Draw();
    display_->Read();  // waits until it is really drawn
    drawing += Clock::Main().RealNow() - start;
    display_->Present();
  }
  if (options_.measure) std::cout << fmt::format("frame_ms {:.3f}\n", drawing * 1000 / static_cast<double>(steps_));
  if (!options_.screenshot.empty()) SaveScreenshot(options_.screenshot);
}

void Application::RunInWindow() {
  constexpr int kMostSteps = 4;
  const auto& clock = Clock::Main();
  double last = clock.RealNow(), owed = Clock::kStep;
  while (!isEnding_ && !signalled && (!options_.steps || steps_ < *options_.steps)) {
    ReadWindowMessages();
    for (int i = 0; i < kMostSteps && owed >= Clock::kStep * 0.999; ++i) {
      Step();
      owed -= Clock::kStep;
    }
    owed = std::min(owed, Clock::kStep);  // too slow: the game slows down
    Draw();
    display_->Present();
    const double now = clock.RealNow();
    owed += now - std::exchange(last, now);
  }
  if (!options_.screenshot.empty()) SaveScreenshot(options_.screenshot);
}

void Application::Farewell() {
  AppEvents::pauseChanged.Raise(true);
  AppEvents::quitting.Raise();
  Preferences::Main().Flush();
}

void Application::Resize() {
  Screen::size = display_->Size();
  Send([] { Screen::resized.Raise(Screen::size); });
}

void Application::ReadWindowMessages() {
  int windowWidth = 1, windowHeight = 1;
  SDL_GetWindowSize(&display_->Window(), &windowWidth, &windowHeight);
  const Vec2 size = Screen::size;
  const auto at = [&](float x, float y) { return Vec2{x * size.x, (1 - y) * size.y}; };  // from shares of the window
  const auto atMouse = [&](int x, int y) {
    return at(static_cast<float>(x) / static_cast<float>(windowWidth),
              static_cast<float>(y) / static_cast<float>(windowHeight));
  };
  const auto point = [&](PointerPhase phase, Vec2 position, int id) {
    Send([=] {
      if (id == 0) Input::pointerPosition = position;
      if (id == 0 && phase != PointerPhase::Move) Input::pointerDown = phase == PointerPhase::Down;
      Input::pointer.Raise({phase, position, id});
    });
  };
  for (SDL_Event event; SDL_PollEvent(&event);) {
    switch (event.type) {
      case SDL_QUIT:
        Quit();
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
          point(event.type == SDL_MOUSEBUTTONDOWN ? PointerPhase::Down : PointerPhase::Up,
                atMouse(event.button.x, event.button.y), 0);
        break;
      case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID)
          point(PointerPhase::Move, atMouse(event.motion.x, event.motion.y), 0);
        break;
      case SDL_FINGERDOWN:
        point(PointerPhase::Down, at(event.tfinger.x, event.tfinger.y), static_cast<int>(event.tfinger.fingerId));
        break;
      case SDL_FINGERMOTION:
        point(PointerPhase::Move, at(event.tfinger.x, event.tfinger.y), static_cast<int>(event.tfinger.fingerId));
        break;
      case SDL_FINGERUP:
        point(PointerPhase::Up, at(event.tfinger.x, event.tfinger.y), static_cast<int>(event.tfinger.fingerId));
        break;
      case SDL_MOUSEWHEEL: {
        const Vec2 amount{event.wheel.preciseX, event.wheel.preciseY}, position = Input::pointerPosition;
        Send([=] { Input::scroll.Raise({position, amount}); });
        break;
      }
      case SDL_KEYDOWN:
      case SDL_KEYUP: {
        const auto& sym = event.key.keysym;
        const KeyEvent key{KeyOf(sym.sym), event.type == SDL_KEYDOWN, (sym.mod & KMOD_SHIFT) != 0,
                           (sym.mod & KMOD_CTRL) != 0};
        Send([=] { Input::key.Raise(key); });
        break;
      }
      case SDL_TEXTINPUT:
        Send([text = std::string(event.text.text)] { Input::text.Raise(text); });
        break;
      case SDL_WINDOWEVENT:
        switch (event.window.event) {
          case SDL_WINDOWEVENT_SIZE_CHANGED:
            Resize();
            break;
          case SDL_WINDOWEVENT_FOCUS_GAINED:
            Send([] { AppEvents::focusChanged.Raise(true); });
            break;
          case SDL_WINDOWEVENT_FOCUS_LOST:
            Send([] { AppEvents::focusChanged.Raise(false); });
            break;
          case SDL_WINDOWEVENT_MINIMIZED:
            Send([] { AppEvents::pauseChanged.Raise(true); });
            break;
          case SDL_WINDOWEVENT_RESTORED:
            Send([] { AppEvents::pauseChanged.Raise(false); });
            break;
          default:
            break;
        }
        break;
      default:
        break;
    }
  }
}
