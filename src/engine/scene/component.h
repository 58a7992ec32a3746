#pragma once
#include <map>
#include <memory>
#include <source_location>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/reflect/type.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "engine/time/task.h"

class Component;
class Services;
class World;

// What templates and the world know of a class of components.
using Action = void (Component::*)();
using ActionTable = std::vector<std::pair<std::string_view, Action>>;
struct ComponentType {
  const char* name;
  std::unique_ptr<Component> (*create)();
  const Type& fields;
  bool ticks, animates, lateTicks;
  ActionTable actions;
  std::size_t index = count++;

  static inline std::size_t count = 0;  // of all types so far
};

// One piece of behaviour on a node. Every hook is optional; a hook that throws is logged with its
// node, and the game goes on.
class Component : public Object {
 public:
  virtual void Construct(Services&) {}  // first, however the component comes to life
  virtual void OnCreate() {}            // at first activation; every OnCreate of a tree precedes its first OnEnable
  virtual void OnEnable() {}
  virtual void OnStart() {}  // before the first Tick, never inside instantiate
  virtual void Tick(float /*dt*/) {}
  virtual void Animate(float /*dt*/) {}  // after the tasks of a step; skeletons and particles advance here
  virtual void LateTick() {}
  virtual void OnDisable() {}  // also on destruction, while references still work: say farewell here
  virtual void OnDestroy() {}  // at the end of that step; references to this object are null by then
  REFLECT(Component)

  // Methods that data may name, for example as what a button does:
  //   static ActionTable Actions() { return {{"Close", NamedAction(&Popup::Close)}}; }
  static ActionTable Actions() { return {}; }
  template <class C>
  static Action NamedAction(void (C::*method)()) {
    return static_cast<Action>(method);
  }

  const ComponentType& GetType() const { return *type_; }
  Node& GetNode() const { return *node_; }
  World& GetWorld() const;
  bool IsEnabled() const { return running_; }  // the switch is on and the node is active
  bool IsSwitchedOn() const { return switch_; }
  void SetEnabled(bool on);
  void Destroy();  // twice is harmless
  template <class T>
  T* Get() const;  // the neighbour of that type on the same node, or null

 protected:
  // Both end with the component; when called in OnEnable, at the next disable.
  template <class... Args, class F>
  void Listen(Event<Args...>& event, F handler) {
    Keep(event.Subscribe(std::move(handler)));
  }
  template <class... Args, class C, class... Params>
  void Listen(Event<Args...>& event, void (C::*handler)(Params...)) {
    Keep(event.Subscribe([self = static_cast<C*>(this), handler](Params... args) { (self->*handler)(args...); }));
  }
  void Start(Task<> task, std::source_location where = std::source_location::current());

 private:
  friend class Node;
  friend class TemplateReader;
  friend class World;
  void Keep(Subscription subscription) {
    (inOnEnable_ ? untilDisable_ : untilDestroy_).push_back(std::move(subscription));
  }
  void EndScope(bool forGood);
  void* Data() { return dynamic_cast<void*>(this); }  // where the reflected class begins

  const ComponentType* type_ = nullptr;
  Node* node_ = nullptr;
  std::vector<Subscription> untilDisable_, untilDestroy_;
  bool switch_ = true, constructed_ = false, created_ = false, running_ = false, started_ = false;
  bool dying_ = false, inOnEnable_ = false, hasTasks_ = false;
  bool listed_ = false;  // in the world's list of those to start, or in its tick lists
};

// A hook is known to be overridden when its address is not Component's.
template <class T>
const ComponentType& ComponentTypeOf() {
  static_assert(Reflection::Own<T>, "a component needs its own REFLECT line");
  static const ComponentType type{Reflection::Name<T>,
                                  []() -> std::unique_ptr<Component> { return std::make_unique<T>(); },
                                  TypeOf<T>(),
                                  !std::is_same_v<decltype(&T::Tick), decltype(&Component::Tick)>,
                                  !std::is_same_v<decltype(&T::Animate), decltype(&Component::Animate)>,
                                  !std::is_same_v<decltype(&T::LateTick), decltype(&Component::LateTick)>,
                                  T::Actions()};
  return type;
}

// One line in the component's source file makes it known to templates:
//   template struct Registered<FreeChestPopup>;
std::map<std::string_view, const ComponentType*>& ComponentTypes();
template <class T>
struct Registered {
  static const bool done;
};
template <class T>
const bool Registered<T>::done = ComponentTypes().emplace(Reflection::Name<T>, &ComponentTypeOf<T>()).second;

// A named action of a component, wired in data: ["Panel/Shop", "Close"].
class ActionCall {
 public:
  void operator()() const;  // nothing happens when the node is gone
  std::string Problem() const;
  REFLECT(ActionCall, (node, .optional = true), action)

 private:
  Component* Target() const;
  Ref<Node> node;
  std::string action;
};

// Whoever derives a component needs the whole Node: templates look for its fields' targets there.
// The two headers include each other, so this one stands last.
#include "engine/scene/node.h"
