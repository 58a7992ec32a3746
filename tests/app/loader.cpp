/*
 * Checks how GameLoadingService runs groups of loading steps: their order, progress, time limits,
 * failures and a second try. A test builds groups and steps as nodes in a world, and Load steps
 * that world until the loading coroutine has ended with a result or an error. Each call of Load
 * makes a new service over the same nodes, so what is remembered between two tries isn't kept in
 * the service.
 */
#include "app/loader/game_loading_service.h"
#include "core/prefs/custom_prefs.h"
#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

namespace {
// Ends after its number of frames; never, or with an error, when told so.
class TestStep : public GameLoadingStep {
 public:
  // Makes the two fields known by name, so that Step can fill them from JSON.
  REFLECT(TestStep, frames, fails)
  int frames = 1;
  bool fails = false;
  int starts = 0;
  static inline std::string told;

 protected:
  Task<> LoadStepInternal() override {
    ++starts;
    // A plus marks the start and a minus the end, so the text shows which steps overlap. A step
    // that fails or is cut off leaves no minus.
    told += "+" + GetNode().name;
    for (int i = 0; i < frames; ++i) co_await NextFrame();
    if (fails) throw std::runtime_error("broken");
    told += "-" + GetNode().name;
  }
};
// Far above the 1000 frames after which Load gives up, so such a step ends only if something cuts
// it off.
constexpr int kForever = 1'000'000;

class LoaderTest : public testing::Test {
 protected:
  LoaderTest() {
    // Time limits run on the game's clock here, so they take the same number of steps on any
    // machine.
    Clock::Main().realNow = [] { return Clock::Main().UnscaledNow(); };
  }
  LoadingStepGroup& Group(LoadingPolicy policy, bool isForgotten = false) {
    return world_.Root().AddChild("group").Add<LoadingStepGroup>([=](LoadingStepGroup& group) {
      group.stepsLoadingPolicy = policy;
      group.isGroupForgotten = isForgotten;
    });
  }
  static TestStep& Step(LoadingStepGroup& group, const std::string& name, const std::string& fields, int weight = 1) {
    auto& step = group.GetNode().AddChild(name).Add<TestStep>();
    JsonSource source;
    Overwrite(step, fields, source);
    // Makes a mistake in the test's own JSON fail the test instead of being passed over.
    source.ThrowProblems();
    step.StepWeight = weight;
    return step;
  }
  // Sets `result_` on both ways out, because the loop in Load ends as soon as it isn't empty.
  Task<> Load(GameLoadingService& service) {
    try {
      co_await service.LoadGame([this](float p) { progress_.push_back(p); },
                                [this](const std::string& name) { names_ += name; });
      result_ = "loaded";
    } catch (const std::exception& e) {
      result_ = e.what();
    }
  }
  // How many frames it takes.
  int Load() {
    GameLoadingService service(world_.Root().GetAllInChildren<LoadingStepGroup>());
    result_.clear();
    const auto load = Load(service);
    int frames = 0;
    while (result_.empty() && ++frames < 1000) world_.Step();
    return frames;
  }

  Services services_;
  World world_{services_};
  std::vector<float> progress_;
  std::string names_, result_;
};

TEST_F(LoaderTest, GroupsRunTheirStepsInOrderOrAtOnce) {
  auto& ordered = Group(LoadingPolicy::Sync);
  Step(ordered, "a", R"({"frames": 3})", 2);
  Step(ordered, "b", "{}", 2);
  auto& parallel = Group(LoadingPolicy::Async);
  Step(parallel, "c", R"({"frames": 3})", 4);
  Step(parallel, "d", "{}", 0);
  Load();
  EXPECT_EQ(result_, "loaded");
  EXPECT_EQ(TestStep::told, "+a-a+b-b+c+d-d-c");
  EXPECT_EQ(names_, "abdc");
  // The weights add up to 8: `a` brings 2/8 and `b` 4/8. Then `d`, which is done before `c` and
  // weighs nothing, repeats 0.5, and `c` completes 1.
  EXPECT_EQ(progress_, (std::vector{0.25f, 0.5f, 0.5f, 1.f}));
}

TEST_F(LoaderTest, NobodyWaitsForAForgottenGroup) {
  auto& forgotten = Group(LoadingPolicy::Sync, true);
  Step(forgotten, "slow", R"({"frames": 50})", 100);
  Step(forgotten, "next", "{}", 100);
  Step(Group(LoadingPolicy::Sync), "a", "{}");
  EXPECT_LT(Load(), 10);
  EXPECT_EQ(names_, "a");
  // The 200 of the forgotten group isn't part of the total, so `a` alone makes it full.
  EXPECT_EQ(progress_, std::vector{1.f});
  for (int i = 0; i < 60; ++i) world_.Step();
  // The forgotten steps still run to their end after loading is over and report their names, but
  // no progress.
  EXPECT_EQ(names_, "aslownext");
  EXPECT_EQ(progress_.size(), 1u);
}

TEST_F(LoaderTest, TheStartGoesOnWithoutWhatFailsOrDawdles) {
  for (const auto policy : {LoadingPolicy::Sync, LoadingPolicy::Async}) {
    auto& group = Group(policy);
    Step(group, "x", R"({"fails": true})");
    Step(group, "y", fmt::format(R"({{"frames": {}, "timeLimit": 0.5}})", kForever));
    Step(group, "z", "{}");
  }
  std::string lines;
  const LogListener listener([&](LogLevel level, std::string_view text) {
    if (level != LogLevel::Info) lines += std::string(text) + "\n";
  });
  // Each group loses 0.5 s, about 30 frames, to its endless step. The groups follow each other,
  // which makes about 60. Run together they would need only half of that.
  EXPECT_NEAR(Load(), 60, 15);
  EXPECT_EQ(result_, "loaded");
  // Failed steps and those cut off count as done, otherwise the bar would never fill.
  EXPECT_EQ(progress_.back(), 1);
  EXPECT_NE(lines.find("TestStep failed: broken"), std::string::npos);
  EXPECT_NE(lines.find("TestStep takes longer than 0.5 s"), std::string::npos);
}

TEST_F(LoaderTest, AfterARequiredStepHasFailedASecondTryTakesUpWhatIsMissing) {
  auto& group = Group(LoadingPolicy::Sync);
  const auto& before = Step(group, "a", "{}");
  auto& scene = Step(group, "b", R"({"fails": true, "isRequired": true})");
  const auto& after = Step(group, "c", "{}");
  Load();
  EXPECT_EQ(result_, "TestStep has failed");
  EXPECT_EQ(after.starts, 0);
  // The first launch isn't over as long as loading hasn't succeeded.
  EXPECT_FALSE(CustomPrefs::HasKey("flaunch"));

  scene.fails = false;
  Load();
  EXPECT_EQ(result_, "loaded");
  // The second try leaves out `a`, which is done, repeats `b`, and only then comes to `c`.
  EXPECT_EQ(std::tuple(before.starts, scene.starts, after.starts), std::tuple(1, 2, 1));
  EXPECT_EQ(progress_.back(), 1);
}

TEST_F(LoaderTest, TheFirstLaunchIsOverOnceLoadingHasEnded) {
  // Without groups there is nothing to wait for, yet loading ends properly and marks the launch.
  Load();
  EXPECT_TRUE(GameLoadingService::FirstLaunch);
  EXPECT_EQ(CustomPrefs::GetInt("flaunch"), 1);
  Load();
  EXPECT_FALSE(GameLoadingService::FirstLaunch);
}
}  // namespace
