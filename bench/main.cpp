#include <sys/resource.h>

#include <chrono>
#include <cstdio>
#include <iostream>

#include "engine/math/random.h"
#include "engine/physics/collider.h"
#include "engine/platform/files.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"

// Measures what the game must hold on an ordinary machine. Run it with scripts/bench.

namespace {
using Watch = std::chrono::steady_clock;
double MillisecondsSince(Watch::time_point start) {
  return std::chrono::duration<double, std::milli>(Watch::now() - start).count();
}

// The middle one of many runs, in microseconds.
template <class F>
double TimeOf(F work) {
  std::vector<double> times(1001);
  for (double& time : times) {
    const auto start = Watch::now();
    work();
    time = MillisecondsSince(start) * 1000;
  }
  const auto middle = times.begin() + std::ssize(times) / 2;
  std::ranges::nth_element(times, middle);
  return *middle;
}

class Walker : public Component {
 public:
  REFLECT(Walker)
  void Tick(float dt) override { GetNode().SetPosition(GetNode().Position() + Vec2{100, 0} * dt); }
};

double TimeStep() {
  Services services;
  World world(services);
  for (int i = 0; i < 2000; ++i) world.Root().AddChild("walker").Add<Walker>();
  return TimeOf([&] { world.Step(); });
}

double TimeCasts() {
  Services services;
  World world(services);
  Random::Seed(1);
  for (int i = 0; i < 100; ++i) {
    Node& node = world.Root().AddChild("obstacle");
    node.SetPosition({Random::Range(0.f, 10000.f), Random::Range(0.f, 1000.f)});
    if (i % 2)
      node.Add<BoxCollider>();
    else
      node.Add<CircleCollider>();
  }
  std::array<CastHit, 20> hits;
  return TimeOf([&] {
    for (int i = 0; i < 200; ++i)
      CapsuleCast{{static_cast<float>(i) * 50, 500}, {180, 240}}.Along({-60, 20}, kAllLayers, hits);
  });
}

// A throw from the menu by a player who has seen every lesson: the first tap starts the jump, the second one
// swings the bat. The penguin is in the air from step kFlying on and still on its way at kLong.
constexpr int kMenu = 60, kFlying = 230, kLong = 900;
constexpr std::string_view kThrow = "150 tap 640 360\n204 tap 640 360\n";
constexpr std::string_view kLessonsSeen = R"({
  "is_amazing_hit_tutorial_finished": 1, "is_duvivu_bison_ability_tutorial_finished": 1,
  "is_elk_tutorial_finished": 1, "is_history_available": 0, "is_hit_tutorial_finished": 1,
  "is_ice_archer_tutorial_finished": 1, "is_ice_hill_tutorial_finished": 1, "is_mushroom_tutorial_finished": 1,
  "is_swimming_killer_whale_tutorial_finished": 1, "is_upgrade_tutorial_finished": 1,
  "is_walrus_and_seal_tutorial_finished": 1})";

// One run of the game without a window, beside this program.
struct Run {
  double whole = 0, firstFrame = 0, frame = 0;  // milliseconds
  double memory = 0;                            // megabytes, the most of all runs so far
};
Run RunGame(const Files::Path& data, const std::string& switches) {
  const auto game = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "penguin";
  const auto command =
      fmt::format("'{}' --headless --size 1280x720 --data '{}' {}", game.string(), data.string(), switches);
  Run run;
  const auto start = Watch::now();
  FILE* output = popen(command.c_str(), "r");
  if (!output) throw std::runtime_error("the game can't be started");
  for (std::array<char, 1000> line{}; std::fgets(line.data(), line.size(), output);) {
    if (std::string_view(line.data()).starts_with("first_frame")) run.firstFrame = MillisecondsSince(start);
    std::sscanf(line.data(), "frame_ms %lf", &run.frame);
  }
  if (pclose(output) != 0) throw std::runtime_error("the game failed: " + command);
  run.whole = MillisecondsSince(start);
  rusage used{};
  getrusage(RUSAGE_CHILDREN, &used);
  run.memory = static_cast<double>(used.ru_maxrss) / 1024;
  return run;
}
}  // namespace

int main(int count, char** arguments) {
  const bool asJson = count == 2 && std::string_view(arguments[1]) == "--json";
  if (count > 1 && !asJson) {
    std::cerr << "only --json is known here\n";
    return 2;
  }
  const auto data = Files::MakeTemporaryFolder();
  const auto script = data / "throw";
  Files::WriteAtomically(script, kThrow);
  const auto fly = [&](const std::string& switches) {
    std::filesystem::remove_all(data / "flight");  // the same flight each time
    std::filesystem::create_directory(data / "flight");
    Files::WriteAtomically(data / "flight" / "preferences.json", kLessonsSeen);
    return RunGame(data / "flight", fmt::format("--script '{}' {}", script.string(), switches));
  };
  const auto start = [&](int shownStep) {
    return RunGame(data / "start", fmt::format("--measure {0} --steps {0}", shownStep)).firstFrame;
  };
  fly("--steps 1");  // later runs find the files in memory
  // Those that draw nothing first: the memory is the most that any run took.
  const auto shortFlight = fly(fmt::format("--steps {}", kFlying)), longFlight = fly(fmt::format("--steps {}", kLong));
  const auto drawn = fly(fmt::format("--measure {} --steps {}", kFlying, kFlying + 300));
  const double firstStart = start(1), nextStart = start(1), menuStart = start(kMenu);
  std::filesystem::remove_all(data);

  const struct {
    const char *name, *text, *unit;  // without a name it is not in the JSON
    double value;
  } results[] = {
      {"step_us", "a step with 2,000 live components", "µs", TimeStep()},
      {"casts_us", "200 capsule casts among 100 colliders", "µs", TimeCasts()},
      {"frame_ms", "a drawn frame of a flight, 1280 × 720", "ms", drawn.frame},
      {"first_start_ms", "first start to the first frame", "ms", firstStart},
      {"next_start_ms", "next start to the first frame", "ms", nextStart},
      {"memory_mb", "memory of a drawn flight", "MB", drawn.memory},
      {"", "the same, not drawn", "MB", longFlight.memory},
      {"", "next start to the menu", "ms", menuStart},
      {"", "a step of a flight, not drawn", "µs", (longFlight.whole - shortFlight.whole) * 1000 / (kLong - kFlying)},
      {"", "memory that a long flight adds", "MB", longFlight.memory - shortFlight.memory}};
  nlohmann::ordered_json json;
  for (const auto& [name, text, unit, value] : results) {
    if (*name) json[name] = std::round(value * 100) / 100;
    if (!asJson) std::cout << fmt::format("{:<40}{:>9.2f} {}\n", text, value, unit);
  }
  if (asJson) std::cout << json << "\n";
}
