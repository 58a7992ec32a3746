/*
 * Checks the smaller helpers of an application one by one: pipelines, the configuration queue,
 * member lookup, disposal, the splash text, assertions and type names. Where work is spread over
 * frames, the test makes its own services and world and steps that world until the work must be
 * done. The order of the work is read from a string to which each piece adds its letter.
 */
#include "engine/assert.h"
#include "engine/log.h"
#include "engine/reflect/member.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"
#include "toolkit/app/composite_disposable.h"
#include "toolkit/app/configuration_queue.h"
#include "toolkit/app/pipeline.h"
#include "toolkit/app/platform_splash.h"

namespace {
using When = PipelineTaskRunCase;
// A task steered by its name: "F" reports failure without an exception and "unprepared" throws
// before the work starts. Any other name succeeds, unless the given work throws.
struct Named : IPipelineTask<std::string> {
  Named(std::string n, When c, std::function<void(PipelineBase&)> w = {})
      : name(std::move(n)), runCase(c), work(std::move(w)) {}
  When RunCase() const override { return runCase; }
  void Prepare(PipelineBase&) override {
    if (name == "unprepared") throw std::runtime_error(name);
  }
  Task<PipelineTaskStatus> Execute(PipelineBase& pipeline, std::string& done) override {
    co_await NextFrame();
    done += name;
    // Runs after the name is written, so a task that throws or cancels here still appears in the
    // trace.
    if (work) work(pipeline);
    co_return name == "F" ? PipelineTaskStatus::Failed : PipelineTaskStatus::Succeeded;
  }
  std::string name;
  When runCase;
  std::function<void(PipelineBase&)> work;
};
}  // namespace

TEST(Pipelines, GoOnAsEachTaskAgreedTo) {
  Services services;
  World world(services);
  const auto fails = [](PipelineBase&) { throw std::runtime_error("thrown"); };
  const auto cancels = [](PipelineBase& pipeline) { pipeline.Cancel(); };
  const auto make = [](const std::vector<Named>& tasks) {
    auto pipeline = std::make_shared<Pipeline<std::string>>();
    // Each task is copied, as the table is constant and the pipeline wants shared objects.
    for (const auto& task : tasks) pipeline->Add(std::make_shared<Named>(task));
    return pipeline;
  };
  // In the third case b throws, so c, which wants success, is skipped while d and e run: "abde".
  // In the first, b runs although nothing failed, since OnFailure allows success too. In the
  // fifth, a cancels, b is skipped and c runs: "ac". In the last, Prepare fails before the first
  // Execute, so not even a is written.
  const struct {
    std::vector<Named> tasks;
    std::string done;
    PipelineStatus status;
    // Counts exceptions, not failed tasks: a task that merely returns Failed leaves 0 here, though
    // the status is Failed just the same.
    std::size_t errors;
  } kCases[] = {
      {{{"a", When::None}, {"b", When::OnFailure}}, "ab", PipelineStatus::Succeeded, 0},
      {{}, "", PipelineStatus::Succeeded, 0},
      {{{"a", When::None},
        {"b", When::None, fails},
        {"c", When::OnSuccess},
        {"d", When::OnFailure},
        {"e", When::Always}},
       "abde",
       PipelineStatus::Failed,
       1},
      {{{"F", When::None}, {"a", When::OnCancel}}, "F", PipelineStatus::Failed, 0},
      {{{"a", When::None, cancels}, {"b", When::OnFailure}, {"c", When::OnCancel}}, "ac", PipelineStatus::Canceled, 0},
      {{{"a", When::Always}, {"unprepared", When::None}}, "", PipelineStatus::Failed, 1},
  };
  std::vector<std::string> log;
  const LogListener listener([&](LogLevel level, std::string_view text) {
    if (level == LogLevel::Info) log.emplace_back(text);
  });
  std::vector<std::shared_ptr<Pipeline<std::string>>> pipelines;
  for (const auto& one : kCases) {
    pipelines.push_back(make(one.tasks));
    PipelineExecutor::Main().Add(pipelines.back());
  }
  EXPECT_THROW(PipelineExecutor::Main().Add(pipelines.back()), std::logic_error);
  for (int i = 0; i < 60; ++i) {
    world.Step();
    // The executor takes its pipelines one after the other, so at no step may two be running.
    EXPECT_LE(std::ranges::count(pipelines, PipelineStatus::Running, [](const auto& p) { return p->Status(); }), 1);
  }
  for (std::size_t i = 0; i < pipelines.size(); ++i) {
    EXPECT_EQ(pipelines[i]->GetContext(), kCases[i].done);
    EXPECT_EQ(pipelines[i]->Status(), kCases[i].status) << i;
    EXPECT_EQ(pipelines[i]->Errors().size(), kCases[i].errors) << i;
  }
  // A pipeline is good for one run; a finished one refuses to start again.
  EXPECT_THROW(pipelines[0]->Execute().Result(), std::logic_error);
  // One pair for all six: the executor starts with the first pipeline and finishes when its queue
  // is empty, even though some of them failed.
  EXPECT_EQ(log, (std::vector<std::string>{"Executor: Started.", "Executor: Finished."}));
}

TEST(Pipelines, OneStartedByHandLeavesTheExecutorToTheNext) {
  Services services;
  World world(services);
  PipelineExecutor executor;
  std::vector<std::shared_ptr<Pipeline<std::string>>> pipelines;
  for (const char* name : {"a", "b", "c"}) {
    pipelines.push_back(std::make_shared<Pipeline<std::string>>());
    pipelines.back()->Add(std::make_shared<Named>(name, When::None));
    executor.Add(pipelines.back());
  }
  // The second pipeline is started while it still waits in the executor's queue. When its turn
  // comes, the executor must neither start it again nor stop there, or c would never succeed.
  const auto byHand = pipelines[1]->Execute();
  for (int i = 0; i < 20; ++i) world.Step();
  for (const auto& pipeline : pipelines) EXPECT_EQ(pipeline->Status(), PipelineStatus::Succeeded);
  EXPECT_FALSE(executor.IsRunning());
}

namespace {
struct Config {
  std::string text;
  int times = 1;
  REFLECT(Config, text, times)
};
Task<> AddLate(Config& config) {
  co_await Delay(0.1);
  config.text += "b";
}
Task<> Fail(Config&) {
  throw std::runtime_error("no");
  // Never reached, but it makes the function a coroutine, so the exception is kept in the Task and
  // does not escape from the call itself.
  co_return;
}
}  // namespace
TEST(ConfigurationQueue, AppliesItsStepsInOrder) {
  Services services;
  World world(services);
  ConfigurationQueue<Config> queue;
  queue.Add([](Config& config) { config.text += "a"; });
  queue.Add(&AddLate);
  queue.Add([](Config& config) { config.text += "c"; });
  queue.Add(&Fail);
  queue.Add([](Config& config) { config.text += "d"; });
  Config config;
  auto process = queue.Process(config);
  // The steps run at once until one has to wait: a is there already, while AddLate waits for its
  // delay.
  EXPECT_EQ(config.text, "a");
  for (int i = 0; i < 20; ++i) world.Step();
  EXPECT_ANY_THROW(process.Result());
  // The failing step ends the process before d. It is used up all the same, so the second Process
  // goes on behind it and adds only d.
  EXPECT_EQ(config.text, "abc");
  queue.Process(config).Result();
  EXPECT_EQ(config.text, "abcd");
}

TEST(Members, AreFoundByName) {
  Config config;
  *FindMember<int>(config, "times") = 2;
  EXPECT_EQ(config.times, 2);
  // The name is right but the type is not, which gives null. The next name is only the beginning
  // of a member's name, and that is not enough either.
  EXPECT_EQ(FindMember<int>(config, "text"), nullptr);
  EXPECT_EQ(FindMember<int>(config, "time"), nullptr);
}

TEST(CompositeDisposable, LetsEverythingGoInOrder) {
  std::string gone;
  const auto kept = std::make_shared<int>();
  CompositeDisposable set;
  // The pointers own nothing; the deleter writes the name when the last reference goes. Both hold
  // the same address, so equal pointers must be kept as separate entries. The address also keeps
  // them from being null, which the set does not count.
  for (const char* name : {"a", "b"}) set.Add(std::shared_ptr<void>(&gone, [&gone, name](void*) { gone += name; }));
  set.Add(nullptr);
  set.Add(kept);
  EXPECT_EQ(set.Count(), 3u);
  EXPECT_TRUE(set.Contains(kept) && set.Remove(kept) && !set.Remove(kept));
  set.Dispose();
  // A second Dispose does nothing, and after the first the set takes no more entries.
  set.Dispose();
  EXPECT_EQ(gone, "ab");
  EXPECT_THROW(set.Add(kept), std::logic_error);
}

TEST(PlatformSplash, TellsItsSizeAndTurn) {
  using enum PlatformSplashOrientation;
  // A width of 0 drops the whole size, even with a height of 5. Without size and orientation the
  // brackets go too, but the space after the description stays.
  const struct {
    PlatformSplash splash;
    const char* text;
  } kCases[] = {{{.Description = "Phone", .Width = 2688, .Height = 1242, .Orientation = Landscape},
                 "Phone (2688x1242, Landscape)"},
                {{.Width = 0, .Height = 5, .Orientation = Portrait}, "(Portrait)"},
                {{.Description = "Phone"}, "Phone "}};
  for (const auto& [splash, text] : kCases) EXPECT_EQ(splash.ToString(), text);
}

TEST(Assert, IsHeardInDevelopersBuildsOnly) {
  int asked = 0;
  // Returns the message of the assertion. An empty text can mean that nothing was thrown or that
  // the given message was empty.
  const auto message = [&](const std::function<void()>& check) -> std::string {
    try {
      check();
    } catch (const AssertionException& e) {
      EXPECT_NE(e.StackTrace().find("app_utilities.cpp"), std::string::npos);
      return e.what();
    }
    return "";
  };
  const int number = 3;
  // The checks run while the table is being filled. In AreEquals the found value comes first and
  // the expected one second, so 3 and 4 read as expected 4 but was 3.
  const std::pair<std::string, std::string> kCases[] = {
      {message([&] { Assert::IsTrue([&] { return ++asked == 0; }); }),
       "Assertion exception.\nExpected: 'true'\nBut was: 'false'"},
      {message([&] { Assert::IsTrue([] { return false; }, ""); }), ""},
      {message([&] { Assert::IsNull([&] { return &number; }); }),
       "Assertion exception.\nExpected: 'null'\nBut was: 'int'"},
      {message([&] { Assert::IsNotNull([] { return static_cast<int*>(nullptr); }, "a thing"); }), "a thing"},
      {message([&] { Assert::AreEquals([] { return 3; }, 4); }), "Assertion exception.\nExpected: '4'\nBut was: '3'"},
      {message([] { Assert::Throw(); }), "Assertion exception was thrown explicitly."},
  };
  for (const auto& [found, expected] : kCases) EXPECT_EQ(found, Assert::kIsEnabled ? expected : "");
  // The condition is passed as a function so that it need not be called at all where assertions
  // are off.
  EXPECT_EQ(asked, Assert::kIsEnabled ? 1 : 0);
}

namespace {
// A type nested in a template: the full name keeps the outer type with its argument, the short one
// drops both.
template <class T>
struct Box {
  struct Lid {};
};
}  // namespace
TEST(TypeName, ReadsAsPeopleWriteIt) {
  // Default template arguments, such as the allocator of a vector or the order of a map, appear in
  // neither form.
  const std::tuple<std::type_index, const char*, const char*> kCases[] = {
      {typeid(int), "int", "int"},
      {typeid(std::string), "std::string", "string"},
      {typeid(std::vector<std::string>), "std::vector<std::string>", "vector<string>"},
      {typeid(std::map<int, std::vector<int>>), "std::map<int, std::vector<int>>", "map<int, vector<int>>"},
      {typeid(std::unique_ptr<Node>), "std::unique_ptr<Node>", "unique_ptr<Node>"},
      {typeid(Box<int>::Lid), "Box<int>::Lid", "Lid"}};
  for (const auto& [type, full, brief] : kCases) {
    EXPECT_EQ(TypeName(type), full);
    EXPECT_EQ(TypeName(type, NameStyle::Short), brief);
  }
}
