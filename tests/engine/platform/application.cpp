/*
 * Runs the application headless and checks what it does, mostly through a text trace. Tests that
 * need a fresh clock, fresh statics or real signals run their body in a forked child: the child
 * collects notes in a string, leaves them in a file in the data folder, and the parent reads and
 * compares them. The remaining tests work in the test process itself, where they step an
 * application, play a script or parse launch options directly. Calls that end the process are
 * covered by death tests.
 */
#include "engine/platform/application.h"

#include <fmt/chrono.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include "engine/log.h"
#include "engine/math/random.h"
#include "engine/platform/app_events.h"
#include "engine/platform/input.h"
#include "engine/platform/preferences.h"
#include "engine/time/waits.h"
#include "engine/time/workers.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace {
std::string trace;
// The frame number in front makes a comparison of traces check when something happened as well as
// what.
void Note(const std::string& text) { trace += fmt::format("{}: {}\n", Clock::Main().Frame(), text); }

// Draws lots, waits for background work and for real time, hears taps and looks at the calendar.
class Busy : public Component {
 public:
  REFLECT(Busy)
  void OnCreate() override {
    Listen(Input::pointer,
           [](const PointerEvent& e) { Note(fmt::format("{} {} {}", NameOf(e.phase), e.position.x, e.position.y)); });
    Listen(Input::text, [](const std::string& text) { Note(text); });
    Start(Live());
  }

 private:
  Task<> Live() {
    while (true) {
      // The worker's lambda holds a copy of this, and Set on that copy is what the await below
      // waits for, so copies have to share one state.
      const Completion<int> loaded;
      // Drawn before the work starts and not inside it, so the order of random draws can't depend
      // on how the threads are timed. The worker sleeps this many microseconds, about 2 ms at
      // most.
      const int load = Random::Range(1, 2000);
      Workers::Run([=] {
        usleep(static_cast<useconds_t>(load));
        loaded.Set(load);
      });
      Note(fmt::format("loaded {}", co_await loaded));
      // This waits on RealNow and not on frames, and the frame in which it ends shows in the
      // trace. Two runs can only agree if that clock advances alike in both.
      const double due = Clock::Main().RealNow() + Random::Unit() / 5;
      co_await Until([due] { return Clock::Main().RealNow() >= due; });
      Note(fmt::format("{:%F %T}", std::chrono::floor<std::chrono::milliseconds>(Clock::Main().UtcNow())));
    }
  }
};

// Returns the trace that work leaves behind. The child starts with a copy of the parent's trace,
// which is still empty because notes are only taken in children.
template <class F>
std::string InChild(F work) {  // each start has a clock and statics of its own
  const auto file = Files::DataFolder() / "answer";
  const pid_t child = fork();
  if (child == 0) {
    work();
    std::ofstream(file) << trace;
    // Leaves without running the exit handlers and static destructors inherited from the test
    // process. The temporary stream above is already closed at the end of its statement, so the
    // answer is complete.
    _exit(0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  // Zero means that the child exited with 0 and wasn't ended by a signal or an uncaught exception.
  EXPECT_EQ(status, 0);
  return Files::Read(file);
}

TEST(Application, IsTheSameEachTimeWithoutAWindow) {
  const auto script = Files::DataFolder() / "script";
  // Each line is a frame and a command. The comment and the empty line must be skipped, and the
  // two spaces inside the text must survive.
  std::ofstream(script) << "5 tap 10 20 # then\n\n30 drag 0 0 100 100 4\n40 text two  words\n90 quit\n";
  const auto run = [&](std::uint64_t seed) {
    return InChild([&] {
      Application::Options options{.headless = true, .seed = seed, .script = script};
      Application application(options);
      application.GetWorld().Root().Add<Busy>();
      application.Run();
      Note("end");
    });
  };
  const auto first = run(1);
  // Equal seeds must give the same trace down to frames and calendar times, although real threads
  // slept in between. Another seed draws other loads, so its trace differs.
  EXPECT_EQ(first, run(1));
  EXPECT_NE(first, run(2));
  // Script positions count from the top and events from the bottom: 20 becomes 720 - 20 = 700. The
  // command of frame 5 is noted in frame 6. The drag over 4 frames goes down in 31, is halfway at
  // 50 670 in 33 and ends in 35.
  for (const char* line : {"6: Down 10 700", "9: Up 10 700", "31: Down 0 720", "33: Move 50 670", "35: Up 100 620",
                           "41: two  words", "90: end", "2026-01-01 12:00:0"})
    EXPECT_NE(first.find(line), std::string::npos) << line << " in\n" << first;
}

TEST(Application, SaysFarewellAndFlushesWhenTold) {
  const auto data = Files::DataFolder() / "data";
  const auto said = InChild([&] {
    Application application({.headless = true, .data = data});
    // Opens the file anew each time, so it tells what is on the disk and not what
    // Preferences::Main() holds in memory.
    const auto flushed = [=] { return Preferences(data / "preferences.json").GetInt("said") != 0; };
    const auto paused = AppEvents::pauseChanged.Subscribe([&](bool isPaused) {
      Note(fmt::format("paused {} {}", isPaused, flushed()));
      throw std::runtime_error("the rest must still happen");
    });
    const auto quitting = AppEvents::quitting.Subscribe([&] {
      Note(fmt::format("quitting {}", flushed()));
      // Nothing here calls Flush. The last note can only say true if Run writes the preferences
      // after the quitting handlers have run.
      Preferences::Main().SetInt("said", 1);
    });
    const auto late = application.GetWorld().endOfStep.Subscribe([] {
      // By default both signals would end the process. The expected trace has nothing from frame
      // 5, and the run goes on to frame 7.
      if (Clock::Main().Frame() == 5) raise(SIGXFSZ), raise(SIGPIPE);  // no reason to go
      if (Clock::Main().Frame() == 7) raise(SIGTERM);
    });
    application.Run();
    Note(fmt::format("flushed {}", flushed()));
  });
  EXPECT_EQ(said, "7: paused true false\n7: quitting false\n7: flushed true\n");
}

TEST(Application, EndsAfterItsBackgroundWork) {
  static std::atomic<bool> isDone = false;
  {
    // The end of this scope destroys the application while the worker still sleeps for 50 ms. The
    // destructor has to wait for it, or isDone would be false at the check.
    const Application application({.headless = true});
    Workers::Run([] {
      usleep(50'000);
      isDone = true;
    });
  }
  EXPECT_TRUE(isDone) << "what it uses may be gone by then";
}

TEST(Application, LeavesTheDataFolderToTheOneThatRuns) {
  const Application::Options options{.headless = true, .data = Files::DataFolder()};
  // Holds the folder for the rest of the test. If the second start in the child didn't throw, the
  // trace would stay empty and the comparison would fail.
  const Application first(options);
  EXPECT_EQ(InChild([&] {
              try {
                const Application second(options);
              } catch (const std::exception& e) {
                trace = e.what();
              }
            }),
            "the game is running already");
}

TEST(Application, TakesTapsAtWhatIsNamed) {
  Application application({.headless = true, .steps = 5});
  Node& node = application.GetWorld().Root().AddChild("canvas");
  node.Add<Canvas>();
  node.Add<UiRect>();
  Node& button = node.AddChild("to the left");
  button.Add<UiRect>([](UiRect& rect) { rect.position = {-320, 0}; });
  Script script;
  script.Add(1, "tap to the left");
  // No node has this name, so it must give one logged error and no tap.
  script.Add(1, "tap nowhere");
  std::vector<Vec2> taps;
  int errors = 0;
  const LogListener log([&](LogLevel, std::string_view) { ++errors; });
  const auto heard = Input::pointer.Subscribe([&](const PointerEvent& e) {
    if (e.phase == PointerPhase::Down) taps.push_back(e.position);
  });
  application.Step();
  script.Play(application, 1);
  application.Step();
  ASSERT_EQ(taps.size(), 1u);
  // The button lies 320 units left of the canvas centre. At 720 / 1280 = 0.5625 pixels a unit that
  // is 180 pixels left of 640, the middle of the window.
  EXPECT_EQ(taps[0], (Vec2{640 - 180, 360}));
  // The listener counts messages of every level, so an unexpected warning fails here too.
  EXPECT_EQ(errors, 1);
}

TEST(Script, TellsWhichLineIsWrong) {
  const auto file = Files::DataFolder() / "script";
  for (const char* wrong : {"tap 1 2", "5", "5 tap", "5 jump", "5 down 1", "5 down 1 x", "5 drag 1 2 3 4 0",
                            "5 key Hyper", "5 quit now", "-5 quit", "5 screenshot"}) {
    std::ofstream(file) << "# first\n1 quit\n" << wrong;
    try {
      Script().Read(file);
      ADD_FAILURE() << wrong;
    } catch (const std::exception& e) {
      EXPECT_NE(std::string(e.what()).find(":3: "), std::string::npos) << e.what();
    }
  }
}

TEST(LaunchOptions, AreReadOrRefused) {
  // The first word is passed twice, because the first entry of argv is the program's name and not
  // an option. The pointers lead into words, which lives until Parse has returned.
  const auto parse = [](std::vector<std::string> words) {
    std::vector<char*> arguments{words[0].data()};
    for (auto& word : words) arguments.push_back(word.data());
    return LaunchOptions::Parse(static_cast<int>(arguments.size()), arguments.data(), {{"--scene", "start there"}});
  };
  const auto options = parse({"--headless", "--size", "640x480", "--scene=menu", "--seed", "18446744073709551615"});
  EXPECT_TRUE(options.headless);
  EXPECT_EQ(std::pair(options.width, options.height), std::pair(640, 480));
  EXPECT_EQ(options.seed, ~std::uint64_t{0});
  // An option from the extra list is accepted but not interpreted; it is handed on as it was
  // written.
  EXPECT_EQ(options.rest, std::vector<std::string>{"--scene=menu"});

  using testing::ExitedWithCode;
  EXPECT_EXIT(parse({"--help"}), ExitedWithCode(0), "");
  // Parse must end the process with code 2, and what it prints to stderr must match the option at
  // fault.
  for (const auto& wrong : std::vector<std::vector<std::string>>{{"--what"},
                                                                 {"--seed"},
                                                                 {"--seed", "-1"},
                                                                 {"--steps", "2x"},
                                                                 {"--size", "640"},
                                                                 {"--size", "0x480"},
                                                                 {"--at", "5"}})
    EXPECT_EXIT(parse(wrong), ExitedWithCode(2), wrong[0]);
}
}  // namespace
