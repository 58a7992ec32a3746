#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/platform/script.h"
#include "engine/render/display.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

// The program around the world: its window, its time, its switches. The game runs in steps of 1/60 s,
// in a window and without one; a slow machine catches up by at most 4 steps, then slows down.
class Application {
 public:
  struct Options {
    std::string title = "Penguin";
    int width = 1280, height = 720;
    bool headless = false;  // no window; as fast as it goes, and the same each time
    std::optional<std::uint64_t> seed;
    std::optional<std::uint64_t> steps;  // end after so many
    std::string screenshot;              // of the last step
    std::string script, data;
    bool measure = false;           // draw every step and tell how long it takes
    std::vector<std::string> rest;  // switches of the game's own
  };
  // Ends the program for --help and for what it doesn't know. `gameSwitches`: name → explanation.
  static Options ParseArguments(int count, char** arguments,
                                const std::map<std::string, std::string>& gameSwitches = {});

  explicit Application(const Options& options);
  ~Application();

  Services& GetServices() { return services_; }
  World& GetWorld() { return *world_; }
  Display& GetDisplay() { return *display_; }

  int Run();  // until the player or the options end it
  void Quit() { isEnding_ = true; }
  void Step();
  void Draw();
  void SaveScreenshot(const std::string& file);
  void Send(std::function<void()> input);  // raised at the start of the next step

 private:
  void ReadWindowMessages();
  void RunInWindow();
  void RunHeadless();
  void Resize();
  void Farewell();

  Options options_;
  Services services_;
  std::unique_ptr<World> world_;
  std::unique_ptr<Display> display_;
  std::optional<Script> script_;
  Subscription inputPhase_;
  std::vector<std::function<void()>> input_;
  std::uint64_t steps_ = 0;
  bool isEnding_ = false;
};
