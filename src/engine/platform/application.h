#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/platform/files.h"
#include "engine/platform/launch_options.h"
#include "engine/platform/script.h"
#include "engine/platform/window_messages.h"
#include "engine/render/display.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

// The program around the world: its window, its time, its end. Components find it among the services.
// The game runs in steps of 1/60 s, in a window and without one. Without one it depends on nothing but
// its options: chance, clock, calendar and the player's records start the same each time.
class Application {
 public:
  using Options = LaunchOptions;
  explicit Application(const Options& options);  // throws when the game runs already
  ~Application();
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;

  Services& GetServices() { return services_; }
  World& GetWorld() { return *world_; }
  Display& GetDisplay();  // without a window it is made on first use

  int Run();         // until the player or the options end it; answers `exitCode`
  int exitCode = 0;  // what the program tells whoever started it
  void Quit() { isEnding_ = true; }
  void Step();
  void Draw();
  void SaveScreenshot(const std::string& file);
  void Send(std::function<void()> input);  // raised at the start of the next step

 private:
  bool IsOver() const;
  void MakeRepeatable();
  void RunHeadless();
  void RunInWindow();
  void FollowWindow();
  void Farewell();

  // The last to end: until then background work may use the log, the sounds and the list of tasks.
  struct Background {
    ~Background();
  } background_;
  Options options_;
  Files::Path temporaryData_;
  std::unique_ptr<Display> display_;
  Services services_;
  std::unique_ptr<World> world_;
  std::optional<WindowMessages> messages_;
  Script script_;
  Subscription inputPhase_;
  std::vector<std::function<void()>> input_;
  std::uint64_t steps_ = 0;
  bool isEnding_ = false, isPaused_ = false, hasFocus_ = false, hadFocus_ = false;
};
