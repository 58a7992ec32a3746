/*
 * Prepares the game's surroundings, drives its steps and winds it down. The constructor settles
 * data folder, chance and preferences before it opens the window and sound card and builds the
 * world. Run plays the script for step 0, then loops without waiting for real time when headless,
 * or paced by the clock in a window. Each Step advances the world and then plays the script for
 * the new step number, while drawing happens apart from it. Input passed to Send waits in a queue
 * until the world's input phase.
 */
#include "engine/platform/application.h"

#include <csignal>
#include <iostream>

#include "engine/audio/audio_output.h"
#include "engine/log.h"
#include "engine/math/random.h"
#include "engine/platform/app_events.h"
#include "engine/platform/files.h"
#include "engine/platform/input.h"
#include "engine/platform/pacer.h"
#include "engine/platform/preferences.h"
#include "engine/render/camera.h"
#include "engine/time/clock.h"
#include "engine/time/workers.h"
#include "engine/ui/canvas.h"

namespace {
// A signal handler may do little more than set such a flag; IsOver looks at it between steps.
volatile std::sig_atomic_t isSignalled = 0;

void CatchSignals() {
  struct sigaction action {};
  action.sa_handler = [](int) { isSignalled = 1; };
  action.sa_flags = static_cast<int>(SA_RESETHAND);  // the second one ends a program that hangs
  for (const int number : {SIGTERM, SIGINT, SIGHUP}) sigaction(number, &action, nullptr);
  // A write that can't be done then fails like any other.
  for (const int number : {SIGPIPE, SIGXFSZ}) std::signal(number, SIG_IGN);
}

template <class... Args>
void Tell(const Event<Args...>& event, std::type_identity_t<Args>... args) {
  // An exception stops here so that the caller carries on: Farewell must still reach its flush
  // when a handler fails.
  try {
    event.Raise(args...);
  } catch (const std::exception& e) {
    LogError("a handler of the application's state failed: {}", e.what());
  }
}

void Sleep(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }
}  // namespace

Application::Application(const Options& options) : options_(options) {
  CatchSignals();
  if (!options.data.empty()) Files::SetDataFolder(options.data);
  if (options.headless) MakeRepeatable();
  // Comes after MakeRepeatable, which seeds with 1, so that a seed from the options wins.
  if (options.seed) Random::Seed(*options.seed);
  // The folder is chosen by now, so a headless run without one of its own locks a temporary folder
  // and not the player's.
  if (!Files::LockDataFolder()) throw std::runtime_error("the game is running already");
  Preferences::Main();  // a record that can't be read ends the start here, not the game later

  if (!options.script.empty()) script_.Read(options.script);
  if (options.screenshotAt) script_.Add(*options.screenshotAt, "screenshot " + options.screenshot);
  // Without a number of steps, a headless run with a script ends at the script's last step.
  if (options.headless && !options.steps && script_.LastStep() > 0) options_.steps = script_.LastStep();

  Screen::size = {static_cast<float>(options.width), static_cast<float>(options.height)};
  if (!options.headless) {
    messages_.emplace(GetDisplay().Window());
    Screen::size = display_->Size();
    AudioOutput::Main().OpenCard();
  }
  services_.Set(*this);
  world_ = std::make_unique<World>(services_);
  inputPhase_ = world_->input.Subscribe([this] {
    if (messages_) messages_->Raise();
    // The queue is emptied before its functions run, so one that calls Send adds to the next round
    // and doesn't disturb this loop.
    for (const auto& raise : std::exchange(input_, {})) raise();
  });
}
Application::Background::~Background() { Workers::WaitAll(); }
Application::~Application() {
  // The world goes first because its components may still store preferences; the flush follows,
  // and the temporary folder goes last.
  world_.reset();
  Preferences::Main().Flush();  // what components kept in their farewell
  std::error_code error;
  if (!temporaryData_.empty()) std::filesystem::remove_all(temporaryData_, error);
}

void Application::MakeRepeatable() {
  using namespace std::chrono_literals;
  // A folder named in the options is used as it is, and since temporaryData_ then stays empty, the
  // destructor doesn't delete it.
  if (options_.data.empty()) {
    temporaryData_ = Files::MakeTemporaryFolder();
    Files::SetDataFolder(temporaryData_);
  }
  Random::Seed(1);
  Clock& clock = Clock::Main();
  // Real time and the calendar both follow game time: after 90 seconds of it the calendar shows
  // 12:01:30, however long the run took.
  clock.realNow = [&clock] { return clock.UnscaledNow(); };
  clock.utcNow = [&clock] {
    constexpr auto kStart = std::chrono::sys_days(2026y / 1 / 1) + 12h;
    return kStart + std::chrono::round<Clock::Calendar::duration>(std::chrono::duration<double>(clock.UnscaledNow()));
  };
  clock.utcOffset = [](Clock::Calendar) { return 0s; };
}

Display& Application::GetDisplay() {
  // Made at first use, so a headless run that draws nothing never creates a display.
  if (!display_)
    display_ =
        std::make_unique<Display>(Display::Options{options_.title, options_.width, options_.height, options_.headless});
  return *display_;
}

void Application::Send(std::function<void()> input) { input_.push_back(std::move(input)); }

void Application::Step() {
  if (options_.headless) Workers::WaitAll();  // what was being loaded is there
  world_->Step();
  // The script for step n runs after the world's nth step; Run has played 0 before the first.
  script_.Play(*this, ++steps_);
}

void Application::Draw() {
  const auto& cameras = Camera::All();
  GetDisplay().Draw(cameras.empty() ? Color{0, 0, 0, 1} : cameras.front()->background, [&](Painter& painter) {
    for (const Camera* camera : cameras) camera->Draw(painter);
    Canvas::DrawAll(painter);
  });
}
void Application::SaveScreenshot(const std::string& file) {
  Draw();
  display_->Read().SavePng(file);
}

bool Application::IsOver() const { return isEnding_ || isSignalled || (options_.steps && steps_ >= *options_.steps); }

int Application::Run() {
  script_.Play(*this, 0);
  if (options_.headless)
    RunHeadless();
  else
    RunInWindow();
  // With screenshotAt set, the script takes the picture at its step instead.
  if (!options_.screenshot.empty() && !options_.screenshotAt) SaveScreenshot(options_.screenshot);
  Farewell();
  return exitCode;
}

void Application::RunHeadless() {
  using RealClock = std::chrono::steady_clock;  // the game's stands still between steps
  RealClock::time_point start;
  std::uint64_t drawn = 0;
  while (!IsOver()) {
    Step();
    if (!options_.measureFrom || steps_ < *options_.measureFrom) continue;
    Draw();
    display_->Present();
    constexpr int kAhead = 4;  // frames, as with a window; each on its way holds memory
    // This also holds for the first frame, whose work is thus finished before the timing starts.
    if (drawn % kAhead == 0) display_->Finish();
    // The first frame starts the clock and isn't counted itself: 11 frames drawn with 20 ms on the
    // clock give 20 / 10 = 2 ms each.
    if (drawn++ > 0) continue;
    std::cout << "first_frame" << std::endl;
    Workers::WaitAll();  // the pictures that it didn't need
    start = RealClock::now();
  }
  if (drawn < 2) return;
  display_->Finish();
  const std::chrono::duration<double, std::milli> time = RealClock::now() - start;
  std::cout << fmt::format("frame_ms {:.3f}\n", time.count() / static_cast<double>(drawn - 1));
}

void Application::RunInWindow() {
  const auto& clock = Clock::Main();
  Pacer pacer;
  double last = clock.RealNow();
  while (!IsOver()) {
    FollowWindow();
    // `last` moves on during a pause too, so the time spent paused isn't made up for in steps
    // afterwards.
    const double now = clock.RealNow(), elapsed = now - std::exchange(last, now);
    if (isPaused_) {
      Sleep(0.05);
      continue;
    }
    const int steps = pacer.StepsAfter(elapsed, Screen::frameRate);
    if (steps == 0) {
      Sleep(pacer.UntilNext(Screen::frameRate));
      continue;
    }
    // A late frame may need several steps but is drawn once. IsOver is asked before each, so that
    // a limit on steps is kept exactly.
    for (int i = 0; i < steps && !IsOver(); ++i) Step();
    Draw();
    display_->Present();
  }
}

void Application::FollowWindow() {
  SDL_PumpEvents();
  // SDL_HasEvent just looks and leaves the event in the queue.
  if (SDL_HasEvent(SDL_QUIT)) Quit();
  const Uint32 state = SDL_GetWindowFlags(&display_->Window());
  const bool hasFocus = state & SDL_WINDOW_INPUT_FOCUS, isPaused = state & SDL_WINDOW_MINIMIZED;
  if (hasFocus != std::exchange(hasFocus_, hasFocus) && std::exchange(hadFocus_, true))  // the first is no news
    Tell(AppEvents::focusChanged, hasFocus);
  if (isPaused != std::exchange(isPaused_, isPaused)) Tell(AppEvents::pauseChanged, isPaused);
  // The new size is stored before the handlers run, so they can read it from Screen.
  if (const Vec2 size = display_->Size(); size != std::exchange(Screen::size, size))
    Tell(Screen::resized, Screen::size);
}

void Application::Farewell() {
  // A program that is minimised already has been told of the pause and isn't told twice.
  if (!std::exchange(isPaused_, true)) Tell(AppEvents::pauseChanged, true);
  Tell(AppEvents::quitting);
  // Comes after both events, to store what their handlers have just set.
  Preferences::Main().Flush();
}
