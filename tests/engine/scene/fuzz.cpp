// Hooks that create, destroy, move and switch whatever they like, at random: the order of hooks and
// the life of objects must hold all the same.
#include <random>

#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/waits.h"

namespace {
// Reseeded for each seed of the test, so a failure can be played again from the seed in its
// message.
std::mt19937 generator;
// Gives 0 to end - 1. The end must be above zero, as it is the divisor.
int Draw(int end) { return static_cast<int>(generator() % static_cast<unsigned>(end)); }

// Entry 0 is the root, which is never destroyed here. Others may turn null in the middle of a
// step, until the test sweeps them out.
std::vector<Ref<Node>> nodes;
Event<> shout;
long alive = 0, depth = 0, tasksRun = 0;
void ActAtRandom();

// Throws a runtime_error, which the catch for logic_error in ActAtRandom lets through. Out of a
// hook it ends up in the log, where the test's listener collects it.
#define MUST(condition) \
  if (!(condition)) throw std::runtime_error("broken: " #condition)

class Restless : public Component {
 public:
  Restless() { ++alive; }
  ~Restless() override {
    --alive;
    // One that was created must have had OnDestroy; one that was only constructed has none to wait
    // for. An expectation and not MUST, since a throw from a destructor would end the program.
    EXPECT_TRUE(!on_ && (state_ < 2 || over_));
  }
  Ref<Restless> other;
  REFLECT(Restless, (other, .optional = true))

  void Construct(Services&) override {
    MUST(state_ == 0);
    state_ = 1;
    Act();
  }
  void OnCreate() override {
    MUST(state_ == 1);
    state_ = 2;
    Listen(shout, [this] {
      MUST(Alive());
      Act();
    });
    Act();
  }
  void OnEnable() override {
    MUST(state_ == 2 && !on_ && !over_);
    on_ = true;
    Listen(shout, [this] {
      MUST(Alive() && IsEnabled());
      Act();
    });
    if (Draw(2)) Start(Work());
    Act();
  }
  void OnStart() override {
    MUST(on_ && !started_);
    started_ = true;
    Act();
  }
  void Tick(float) override { Run(); }
  void Animate(float) override { Run(); }
  void LateTick() override { Run(); }
  void OnDisable() override {
    MUST(on_ && Alive());
    on_ = false;
    Act();
  }
  void OnDestroy() override {
    MUST(!on_ && !over_ && !Alive());
    over_ = true;
    Act();
  }

 private:
  void Run() {
    MUST(on_ && started_ && Alive());
    Act();
  }
  // Hooks cause hooks: the depth ends the chain after four levels, and two times in three nothing
  // happens.
  void Act() {
    if (depth >= 4 || Draw(3) != 0) return;
    ++depth;
    ActAtRandom();
    --depth;
  }
  Task<> Work() {
    // Asked after each wait in the loop: a task must not be resumed once its component is dead.
    const Ref<Restless> self = this;
    for (int i = 0; i < 3; ++i) {
      co_await NextFrame();
      MUST(self);
      ++tasksRun;
      ActAtRandom();
      if (Draw(4) == 0) co_await Nested();
    }
  }
  Task<> Nested() {
    co_await NextFrame();
    ActAtRandom();
  }
  int state_ = 0;  // 1: constructed, 2: created
  bool on_ = false, started_ = false, over_ = false;
};

Node* AnyNode() { return nodes[static_cast<std::size_t>(Draw(static_cast<int>(nodes.size())))].Get(); }

void ActAtRandom() {
  Node* node = AnyNode();
  if (!node) return;
  const bool isRoot = node == nodes[0].Get();
  try {
    switch (Draw(9)) {
      case 0:
      case 1:
        // The limits on nodes and components keep random growth, above all by copying subtrees,
        // from running away.
        if (nodes.size() < 300) nodes.emplace_back(&node->AddChild("x"));
        break;
      case 2:
      case 3:
        if (alive < 600) node->Add<Restless>();
        break;
      case 4:
        node->SetActive(!node->IsActive());
        break;
      case 5:
        if (!isRoot) node->Destroy();
        break;
      case 6:
        if (Node* parent = AnyNode(); parent && !isRoot) node->SetParent(*parent);
        break;
      case 7:
        if (auto* restless = node->Get<Restless>()) {
          if (Draw(2))
            restless->Destroy();
          else
            restless->SetEnabled(Draw(2));
        }
        break;
      case 8:
        if (Node* parent = node->Parent(); parent && !isRoot && alive < 600)
          nodes.emplace_back(&node->GetWorld().Instantiate(*node, *parent));
        break;
      default:
        break;
    }
  } catch (const std::logic_error&) {  // asked for what cannot be: into itself, into a dying node
  }
}
}  // namespace

TEST(Scene, KeepsItsOrderWhateverHooksDo) {
  std::vector<std::string> broken;
  const LogListener listener([&](LogLevel, std::string_view text) { broken.emplace_back(text); });
  Services services;
  for (unsigned seed = 0; seed < 60 && broken.empty(); ++seed) {
    generator.seed(seed);
    nodes.clear();
    {
      // The world ends with this block, so that the counts after it show whatever outlived it.
      World world(services);
      nodes.emplace_back(&world.Root());
      for (int step = 0; step < 250; ++step) {
        for (int i = 0; i < 3; ++i) ActAtRandom();
        if (Draw(5) == 0) shout.Raise();
        world.Step();
        std::erase_if(nodes, [](const Ref<Node>& n) { return !n; });
      }
    }
    ASSERT_EQ(alive, 0) << "seed " << seed;
    ASSERT_EQ(Tasks::Main().Owned(), 0u) << "seed " << seed;
  }
  EXPECT_TRUE(broken.empty()) << broken.front();
  // Without this the test would also pass if the tasks hardly ran.
  EXPECT_GT(tasksRun, 1000);
}
