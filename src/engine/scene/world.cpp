/*
 * Keeps the life of components and nodes and drives each step through a fixed order of phases. A
 * new component waits in starting_ until StartNew, then stands in the list of each phase its type
 * asks for. What is destroyed collects in the dying lists until Bury tells it and frees it. A
 * std::exception from a hook or a phase handler is logged, and the step goes on.
 */
#include "engine/scene/world.h"

#include "engine/animation/sequence.h"
#include "engine/audio/audio_source.h"
#include "engine/log.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"

namespace {
std::vector<World*>& Worlds() {
  static std::vector<World*> worlds;
  return worlds;
}
}  // namespace

World::World(Services& services) : services_(services) {
  // Comes first, so that Current already gives this world while the root is set up.
  Worlds().push_back(this);
  root_.SetWorld(this);
  root_.UpdateActivity();
  persistent_ = &root_.AddChild("Persistent");
}
World::~World() {
  ending_ = true;
  root_.Destroy();
  // Comes before the world leaves the list, so that OnDestroy hooks can still call Current.
  Bury();
  std::erase(Worlds(), this);
  if (Worlds().empty()) Tasks::Main().Cancel({}, false);  // the detached ones: services that they use go next
}
World* World::CurrentIfAny() { return Worlds().empty() ? nullptr : Worlds().back(); }
World& World::Current() {
  if (World* world = CurrentIfAny()) return *world;
  throw std::logic_error("there is no world");
}

Node& World::LoadScene(const Template& scene) {
  for (Node& node : root_.Children())
    if (&node != persistent_) node.Destroy();
  return Instantiate(scene);
}
Node& World::Instantiate(const Template& from, Node& parent) { return Instantiate(from.Root(), parent); }
Node& World::Instantiate(const Node& from, Node& parent) {
  parent.MustLive();
  Node& copy = from.CopyTo(parent);
  copy.SetWorld(this);
  copy.Refresh();
  return copy;
}

void World::LogFailure(const Component& component, const char* hook, const std::exception& error) {
  LogException("{}::{} on {} failed: {}", component.type_->name, hook, component.node_->name, error.what());
}

// listed_ keeps a component from standing twice in a list, as when it stops and runs again before
// SweepLists. One that has not started goes into starting_ alone; StartNew clears the mark and
// calls again.
void World::Enlist(Component& component) {
  if (std::exchange(component.listed_, true)) return;
  if (!component.started_) {
    starting_.emplace_back(&component);
    return;
  }
  if (component.type_->ticks) ticking_.emplace_back(&component);
  if (component.type_->animates) animating_.emplace_back(&component);
  if (component.type_->lateTicks) lateTicking_.emplace_back(&component);
}
void World::StartNew() {
  for (std::size_t i = 0; i < starting_.size(); ++i) {  // grows while OnStart creates more
    Component* component = starting_[i].Get();
    if (!component) continue;
    component->listed_ = false;
    if (!component->running_) continue;
    // Set before Enlist, which would otherwise put it back into starting_ and keep this loop going
    // forever.
    component->started_ = true;
    Enlist(*component);
    Guard(*component, "OnStart", [&] { component->OnStart(); });
  }
  starting_.clear();
}
template <class F>
void World::ForEach(ComponentList& list, const char* hook, F call) {
  // The end is fixed beforehand, so what is enlisted during the phase waits for the next step.
  // Entries are read by index because the list may grow and move.
  for (std::size_t i = 0, end = list.size(); i < end; ++i)
    if (Component* c = list[i].Get(); c && c->running_) Guard(*c, hook, [&] { call(*c); });
}

void World::RaisePhase(const Event<>& phase, const char* name) {
  try {
    phase.Raise();
  } catch (const std::exception& e) {
    LogException("a handler of the {} failed: {}", name, e.what());
  }
}

void World::Step() {
  auto& clock = Clock::Main();
  clock.Advance();
  RaisePhase(input, "input");
  // Comes before Run: a Completion set on a worker queues its waiter here, and that task resumes
  // in this same step.
  Tasks::Main().RunPosted();
  RaisePhase(schedule, "schedule");
  StartNew();
  ForEach(ticking_, "Tick", [&](Component& c) { c.Tick(clock.Step()); });
  Tasks::Main().Run();
  Sequence::AdvanceAll();
  ForEach(animating_, "Animate", [&](Component& c) { c.Animate(clock.Step()); });
  ForEach(lateTicking_, "LateTick", [](Component& c) { c.LateTick(); });
  AudioSource::AdvanceAll();
  RaisePhase(endOfStep, "end of the step");
  Bury();
}

void World::Bury() {
  const auto farewell = [](Component& c) {
    if (std::exchange(c.created_, false)) Guard(c, "OnDestroy", [&] { c.OnDestroy(); });
  };
  const auto farewellBelow = [&](const auto& self, Node& node) -> void {
    for (const auto& c : node.components_) farewell(*c);
    for (const auto& child : node.children_) self(self, *child);
  };
  // Each round tells the whole batch before it frees any of it. A component that is listed itself
  // and also lies below a dying node is told once, since created_ is cleared.
  while (!dyingComponents_.empty() || !dyingNodes_.empty()) {  // OnDestroy may destroy more
    const auto components = std::exchange(dyingComponents_, {});
    const auto nodes = std::exchange(dyingNodes_, {});
    for (Component* c : components) farewell(*c);
    for (Node* n : nodes) farewellBelow(farewellBelow, *n);
    // Components go before nodes, because c->node_ must still exist here.
    for (const Component* c : components)
      std::erase_if(c->node_->components_, [&](const auto& owned) { return owned.get() == c; });
    for (const Node* n : nodes)
      if (n->parent_) std::erase_if(n->parent_->children_, [&](const auto& owned) { return owned.get() == n; });
  }
  SweepLists();
}
// Clearing listed_ lets Enlist take a stopped component again once it runs.
void World::SweepLists() {
  const auto stopped = [](const Ref<Component>& c) { return !c || !c->running_; };
  // First all marks, then all lists: a component may stand in several.
  for (auto* list : {&ticking_, &animating_, &lateTicking_})
    for (const auto& c : *list)
      if (c && !c->running_) c->listed_ = false;
  for (auto* list : {&ticking_, &animating_, &lateTicking_}) std::erase_if(*list, stopped);
}
