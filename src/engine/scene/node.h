#pragma once
#include <functional>
#include <string>
#include <unordered_map>

#include "engine/math/pose.h"
#include "engine/scene/component.h"
#include "engine/scene/layer.h"

enum class Keep { World, Local };

// A place in the world's tree: a pose, components, children in order. A template's nodes have no
// world and run no hooks.
class Node : public Object {
 public:
  explicit Node(std::string nodeName = {}) : name(std::move(nodeName)), instanceId_(++lastInstanceId_) {}
  std::string name;
  Layer layer;
  int InstanceId() const { return instanceId_; }  // never used twice

  // The pose in the parent's space.
  const Pose& Local() const { return local_; }
  void SetLocal(const Pose& pose);
  Vec2 Position() const { return local_.position; }
  void SetPosition(Vec2 position);
  float Angle() const { return local_.angle; }
  void SetAngle(float degrees);
  Vec2 Scale() const { return local_.scale; }
  void SetScale(Vec2 scale);
  // The pose in the world.
  const Pose& WorldPose() const;
  void SetWorldPose(const Pose& pose);
  Vec2 WorldPosition() const { return WorldPose().position; }
  void SetWorldPosition(Vec2 position);

  Node* Parent() const { return parent_; }
  void SetParent(Node& parent, Keep keep = Keep::World);  // becomes its last child
  std::size_t SiblingIndex() const;
  void SetSiblingIndex(std::size_t index);           // past the end: last
  static int TreeVersion() { return treeVersion_; }  // grows whenever any node moves to another parent
  Node& AddChild(std::string childName);
  Node* Find(std::string_view path);  // "Panel/Ok"; "" is the node itself
  World& GetWorld() const;

  bool IsActive() const { return active_; }  // its own switch
  bool IsActiveInTree() const { return activeInTree_; }
  void SetActive(bool on);
  void Destroy();  // everything below too; twice is harmless

  // Living children in order. Safe to destroy and to add while looping; new ones are not visited.
  class ChildRange;
  ChildRange Children() const;

  // Components by type; T may be an interface. `Inactive::Include` looks below switched-off nodes too.
  enum class Inactive { Skip, Include };
  template <class T>
  T* Get() const {
    for (const auto& c : components_)
      if (c->Alive())
        if (auto* found = As<T>(*c)) return found;
    return nullptr;
  }
  template <class T>
  T* GetInParents() const {  // this node first
    for (const Node* n = this; n; n = n->parent_)
      if (T* found = n->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  T* GetInChildren(Inactive inactive = Inactive::Skip) const;  // this node first, depth first
  template <class T>
  std::vector<T*> GetAllInChildren(Inactive inactive = Inactive::Skip) const;

  // Calls `visit` with each of this node's own components of that type.
  template <class T, class F>
  void ForEach(F visit) const {
    for (std::size_t i = 0, end = components_.size(); i < std::min(end, components_.size()); ++i)
      if (components_[i]->Alive())
        if (auto* found = As<T>(*components_[i])) visit(*found);
  }

  // `prepare` sets fields before the first hook.
  template <class T>
  T& Add(const std::function<void(T&)>& prepare = {}) {
    auto& component = static_cast<T&>(Attach(ComponentTypeOf<T>()));
    if (prepare) prepare(component);
    Refresh();
    return component;
  }

 private:
  // A cast compares names, so it is done once for each type of component. A final class is known by its type alone.
  template <class T>
  static T* As(Component& component) {
    const ComponentType& type = component.GetType();
    if constexpr (std::is_final_v<T>) {
      return &type == &ComponentTypeOf<T>() ? static_cast<T*>(&component) : nullptr;
    } else {
      constexpr auto kUnknown = std::numeric_limits<std::ptrdiff_t>::min(), kOther = kUnknown + 1;
      static constinit std::vector<std::ptrdiff_t> distances;  // by type: from the component to its part T
      if (distances.size() <= type.index) distances.resize(type.index + 1, kUnknown);
      std::ptrdiff_t& distance = distances[type.index];
      auto* const start = reinterpret_cast<std::byte*>(&component);
      if (distance == kUnknown) {
        T* const found = dynamic_cast<T*>(&component);
        distance = found ? reinterpret_cast<std::byte*>(found) - start : kOther;
      }
      return distance == kOther ? nullptr : reinterpret_cast<T*>(start + distance);
    }
  }

  friend class Component;
  friend class TemplateReader;
  friend class World;
  using Copies = std::unordered_map<std::uint32_t, Object*>;

  Component& Attach(const ComponentType& type);
  void Moved();
  void MustLive() const;
  void Collect(std::vector<Ref<Component>>& all) const;
  void Refresh();  // brings hooks in line with switches and activity, here and below
  void SetWorld(World* world);
  void UpdateActivity();
  void MarkDying();
  void DieWithChildren();
  Node& CopyTo(Node& parent) const;  // references inside the copy lead to the copy
  Node& CopyTo(Node& parent, Copies& copies) const;
  template <class T>
  void FindAll(Inactive inactive, std::vector<T*>& found) const;

  static inline int lastInstanceId_ = 0, treeVersion_ = 0;
  int instanceId_;
  Node* parent_ = nullptr;
  World* world_ = nullptr;
  std::vector<std::unique_ptr<Node>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  Pose local_;
  mutable Pose worldPose_;
  mutable bool moved_ = true;
  bool active_ = true, activeInTree_ = false, dying_ = false;
};

class Node::ChildRange {
 public:
  explicit ChildRange(const std::vector<std::unique_ptr<Node>>& all) : all_(all) {}
  class Iterator {
   public:
    Iterator(const std::vector<std::unique_ptr<Node>>& all, std::size_t end) : all_(all), end_(end) { Skip(); }
    Node& operator*() const { return *all_[at_]; }
    Iterator& operator++() {
      ++at_;
      Skip();
      return *this;
    }
    bool operator!=(std::default_sentinel_t) const { return at_ < std::min(end_, all_.size()); }

   private:
    void Skip() {
      while (at_ < std::min(end_, all_.size()) && !all_[at_]->Alive()) ++at_;
    }
    const std::vector<std::unique_ptr<Node>>& all_;
    std::size_t at_ = 0, end_;
  };
  Iterator begin() const { return {all_, all_.size()}; }
  std::default_sentinel_t end() const { return {}; }
  std::size_t Count() const {
    return static_cast<std::size_t>(std::ranges::count_if(all_, [](const auto& n) { return n->Alive(); }));
  }

 private:
  const std::vector<std::unique_ptr<Node>>& all_;
};
inline Node::ChildRange Node::Children() const { return ChildRange(children_); }

template <class T>
T* Node::GetInChildren(Inactive inactive) const {
  if (inactive == Inactive::Skip && !activeInTree_) return nullptr;
  if (T* found = Get<T>()) return found;
  for (const Node& child : Children())
    if (T* found = child.GetInChildren<T>(inactive)) return found;
  return nullptr;
}
template <class T>
void Node::FindAll(Inactive inactive, std::vector<T*>& found) const {
  if (inactive == Inactive::Skip && !activeInTree_) return;
  for (const auto& c : components_)
    if (c->Alive())
      if (auto* t = As<T>(*c)) found.push_back(t);
  for (const Node& child : Children()) child.FindAll(inactive, found);
}
template <class T>
std::vector<T*> Node::GetAllInChildren(Inactive inactive) const {
  std::vector<T*> found;
  FindAll(inactive, found);
  return found;
}
template <class T>
T* Component::Get() const {
  return node_->Get<T>();
}
template <class N>
N* FindTarget(Node& node) {
  if constexpr (std::is_same_v<N, Node>)
    return &node;
  else
    return node.Get<N>();
}
