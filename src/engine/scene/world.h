#pragma once
#include "engine/scene/node.h"

class Services;
class Template;

// The tree of everything that lives, and its step. Loaded scenes are children of the root.
class World {
 public:
  explicit World(Services& services);
  ~World();
  World(const World&) = delete;
  World& operator=(const World&) = delete;
  static World& Current();  // the latest made that still lives; throws without one
  static World* CurrentIfAny();

  Node& Root() { return root_; }
  Node& Persistent() { return *persistent_; }  // what lies below outlives scenes
  // Ends every other scene, then loads this one. To load one beside the others, instantiate it.
  Node& LoadScene(const Template& scene);
  Node& Instantiate(const Template& from, Node& parent);
  Node& Instantiate(const Template& from) { return Instantiate(from, root_); }
  Node& Instantiate(const Node& from, Node& parent);

  void Step();
  bool IsEnding() const { return ending_; }  // its destructor runs: nothing new should be made

  // Phases of a step that the layers above fill.
  Event<> input, schedule, endOfStep;

 private:
  friend class Node;
  friend class Component;
  using ComponentList = std::vector<Ref<Component>>;
  template <class F>
  static void Guard(const Component& component, const char* hook, F call) {
    try {
      call();
    } catch (const std::exception& e) {
      LogFailure(component, hook, e);
    }
  }
  static void LogFailure(const Component& component, const char* hook, const std::exception& error);
  template <class F>
  void ForEach(ComponentList& list, const char* hook, F call);
  void Enlist(Component& component);
  void StartNew();
  static void RaisePhase(const Event<>& phase, const char* name);
  void Bury();
  void SweepLists();

  Services& services_;
  ComponentList starting_, ticking_, animating_, lateTicking_;
  std::vector<Node*> dyingNodes_;
  std::vector<Component*> dyingComponents_;
  Node root_{"World"};
  Node* persistent_;
  bool ending_ = false;
};
