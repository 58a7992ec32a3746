/*
 * Checks the life of nodes and components in a world: the order of hooks, what destroying does at
 * once and what waits for the step, scenes, searches, poses and events. Most tests act on the
 * fixture's node "n" and compare the text that Probe leaves in Trace. That text is shared by all
 * tests, so it is emptied before each test of the fixture and wherever earlier hooks don't matter.
 * Enabling and disabling are told at once; start, tick and the final destroy need a Step.
 */
#include "engine/scene/world.h"

#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "tests/engine/scene/probe.h"

namespace {
class WorldTest : public testing::Test {
 protected:
  void SetUp() override { Trace::Take(); }
  // The tag is set in the callback because that runs before Construct; set afterwards, the first
  // hooks would be told as "p".
  Probe& AddProbe(Node& node, const std::string& tag) {
    return node.Add<Probe>([&](Probe& p) { p.tag = tag; });
  }
  Services services_;
  World world_{services_};
  Node& node_ = world_.Root().AddChild("n");
};

TEST_F(WorldTest, HooksComeInOrder) {
  auto& a = AddProbe(node_, "a");
  EXPECT_EQ(Trace::Take(), "a.construct a.create a.enable ");
  world_.Step();
  // Start waits for the first step and comes just before the first tick.
  EXPECT_EQ(Trace::Take(), "a.start a.tick a.animate a.late ");

  Node& off = node_.AddChild("off");
  off.SetActive(false);
  auto& b = AddProbe(off, "b");
  // Under an inactive node a component is only constructed; create and enable wait until the node
  // is switched on.
  EXPECT_EQ(Trace::Take(), "b.construct ");
  off.SetActive(true);
  EXPECT_EQ(Trace::Take(), "b.create b.enable ");
  a.SetEnabled(false);  // a component's switch is its own
  node_.SetActive(false);
  node_.SetActive(true);
  // Component a stays off when its node returns, because its own switch is off. For b there is no
  // second create.
  EXPECT_EQ(Trace::Take(), "a.disable b.disable b.enable ");
  EXPECT_TRUE(!a.IsEnabled() && b.IsEnabled());

  // The second call changes nothing. Disable comes at once, destroy with the next step.
  b.Destroy();
  b.Destroy();
  EXPECT_EQ(Trace::Take(), "b.disable ");
  world_.Step();
  EXPECT_EQ(Trace::Take(), "b.destroy ");
}

TEST_F(WorldTest, ADeadObjectIsNullEverywhereAtOnce) {
  Node& child = node_.AddChild("child");
  auto& probe = AddProbe(child, "b");
  const Ref<Probe> ref = &probe, same = ref;
  const Ref<Component> base = ref;
  Event<int> event;
  probe.Listen(event, [](int i) { Trace::Say("heard" + std::to_string(i)); });
  event.Raise(1);
  // The twin gets its own probe but not the listening, and dies with node_ as well: hence two
  // disables and no "heard2".
  Node& twin = world_.Instantiate(child, node_);
  node_.Destroy();
  node_.Destroy();
  event.Raise(2);
  EXPECT_EQ(Trace::Take(), "b.construct b.create b.enable heard1 b.construct b.create b.enable b.disable b.disable ");
  EXPECT_FALSE(ref);
  // A dead reference tests false but still knows whom it named, so it equals its copies and
  // differs from one to the twin.
  EXPECT_TRUE(ref == same && base == ref && ref != Ref<Probe>(twin.Get<Probe>()));
  EXPECT_THROW(ref->SetEnabled(false), std::logic_error);
  EXPECT_THROW(node_.AddChild("late"), std::logic_error);
}

TEST_F(WorldTest, ListeningAndTasksEndWithTheScopeTheyBeganIn) {
  Event<> event;
  auto& probe = AddProbe(node_, "a");
  probe.Listen(event, [] { Trace::Say("life"); });
  // Set after the probe was enabled, so the node must go off and on once for the hook to listen.
  probe.react = [&](Probe& p, const std::string& hook) {
    if (hook == "enable") p.Listen(event, [] { Trace::Say("on"); });
  };
  node_.SetActive(false);
  node_.SetActive(true);
  Trace::Take();
  event.Raise();
  node_.SetActive(false);
  event.Raise();
  // What began in OnEnable ends with the disable; what began outside the hook goes on hearing.
  EXPECT_EQ(Trace::Take(), "life on a.disable life ");
}

TEST_F(WorldTest, AHookThatFailsIsLoggedAndTheGameGoesOn) {
  std::vector<std::string> log;
  const LogListener listener([&](LogLevel, std::string_view text) { log.emplace_back(text); });
  AddProbe(node_, "a").react = [](Probe& p, const std::string& hook) {
    // The new probe is created in the middle of the step but gets no start or tick in it. The
    // throw costs a only the rest of its Tick: animate and late still follow.
    if (hook == "tick") p.GetNode().AddChild("late").Add<Probe>();
    if (hook == "tick") throw std::runtime_error("oops");
  };
  Trace::Take();
  world_.Step();
  EXPECT_EQ(Trace::Take(), "a.start a.tick p.construct p.create p.enable a.animate a.late ");
  EXPECT_EQ(log, std::vector<std::string>{"Probe::Tick on n failed: oops"});
}

TEST_F(WorldTest, ScenesGoAndThePersistentStays) {
  AddProbe(world_.Persistent().AddChild("keep"), "keep");
  AddProbe(node_, "old");
  const Template next("next", R"({"name": "Next", "components": [{"type": "Probe", "tag": "new"}]})");
  world_.Step();
  Trace::Take();
  // Renamed so that it can be told from the scene loaded next, which has the same template.
  world_.Instantiate(next).name = "Beside";
  EXPECT_TRUE(world_.Root().Find("n") && world_.Root().Find("Beside"));
  Node& scene = world_.LoadScene(next);
  EXPECT_TRUE(!world_.Root().Find("n") && !world_.Root().Find("Beside") && world_.Root().Find("Next") == &scene);
  // The old scene is disabled before the new one is constructed, while its destroy hooks wait for
  // the end of the next step.
  EXPECT_EQ(Trace::Take(),
            "new.construct new.create new.enable old.disable new.disable new.construct new.create new.enable ");
  world_.Step();
  EXPECT_EQ(Trace::Take(),
            "new.start keep.tick new.tick keep.animate new.animate keep.late new.late old.destroy new.destroy ");
}

TEST_F(WorldTest, ComponentsAreFoundNearAndFar) {
  Node& off = node_.AddChild("off");
  off.SetActive(false);
  auto& hidden = AddProbe(off, "hidden");
  auto& shown = AddProbe(node_.AddChild("on").AddChild("deep"), "shown");
  EXPECT_EQ(node_.GetInChildren<Probe>(), &shown);
  EXPECT_EQ(node_.GetInChildren<Probe>(Node::Inactive::Include), &hidden);
  // Nodes come in the order of the tree: "off" was added before "on".
  EXPECT_EQ(node_.GetAllInChildren<Probe>(Node::Inactive::Include), (std::vector{&hidden, &shown}));
  EXPECT_EQ(shown.GetNode().AddChild("below").GetInParents<Probe>(), &shown);
  EXPECT_EQ(node_.Get<Probe>(), nullptr);
  off.SetSiblingIndex(9);
  // An index past the end becomes the last place, here 1 of 0 and 1.
  EXPECT_EQ(off.SiblingIndex(), 1u);
  off.SetSiblingIndex(0);
  EXPECT_EQ(off.SiblingIndex(), 0u);
  EXPECT_NE(off.InstanceId(), node_.InstanceId());
}

// Turned, mirrored and unevenly scaled parents make the poses differ in every part. The depths add
// up: 2 + 1 is 3, and under other, whose depth is 0, the child must still stand at 3.
TEST_F(WorldTest, MovingToAnotherParentKeepsTheWorldPoseOrTheLocalOne) {
  Node& parent = node_.AddChild("parent");
  Node& child = parent.AddChild("child");
  Node& other = node_.AddChild("other");
  parent.SetLocal({{10, 5}, 2, 30, {2, -1}});
  child.SetLocal({{3, 4}, 1, 15, {1, 3}});
  other.SetLocal({{-7, 1}, 0, -70, {-0.5f, 2}});
  const Pose before = child.WorldPose(), local = child.Local();
  child.SetParent(other);
  const Pose after = child.WorldPose();
  EXPECT_NEAR(before.position.x, after.position.x, 1e-4);
  EXPECT_NEAR(before.position.y, after.position.y, 1e-4);
  EXPECT_NEAR(before.angle, after.angle, 1e-4);
  EXPECT_NEAR(before.scale.y, after.scale.y, 1e-4);
  EXPECT_EQ(after.z, 3);
  // Goes back with its world pose kept, which restores the first local pose, and then moves with
  // the local one kept.
  child.SetParent(parent);
  child.SetParent(other, Keep::Local);
  EXPECT_NEAR(child.Local().position.x, local.position.x, 1e-4);
  // The child lies below node_, so this would close a ring.
  EXPECT_THROW(node_.SetParent(child), std::logic_error);
  child.SetWorldPosition({100, 200});
  EXPECT_NEAR(child.WorldPosition().y, 200, 1e-3);
}

TEST(Event, HandlersMayChangeTheList) {
  Trace::Take();
  auto event = std::make_unique<Event<int, const std::string&>>();
  std::vector<Subscription> kept(4);
  kept[0] = event->Subscribe([&](int i, const std::string& s) {
    Trace::Say("a" + std::to_string(i) + s);
    kept[1] = {};  // a later one: not called any more
    kept[0] = {};  // itself, while it runs
    kept[3] = event->Subscribe([] { Trace::Say("new"); });
    // The inner call starts after the change, so it reaches c and the new handler. The outer one
    // then goes on to c alone, since handlers added during a call wait for the next: "a1x c new
    // c".
    if (i) event->Raise(0, "n");
  });
  kept[1] = event->Subscribe([] { Trace::Say("never"); });
  kept[2] = event->Subscribe([&] { Trace::Say("c"); });
  event->Raise(1, "x");
  EXPECT_EQ(Trace::Take(), "a1x c new c ");
  // Destroys the event that is calling it and then reads its own capture, so a running handler
  // must outlive its event.
  kept[2] = event->Subscribe([&, big = std::string(100, 'x')] {
    event.reset();
    Trace::Say(std::to_string(big.size()));
  });
  event->Raise(1, "x");
  EXPECT_EQ(Trace::Take(), "new 100 ");
}
}  // namespace

// Lets a template name the type "Probe".
template struct Registered<Probe>;
