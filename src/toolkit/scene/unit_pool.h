#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/scene/world.h"

// Pools for those who rather speak to a pool than to each node: what is taken and what rests hang on two nodes of
// their own, and a whole pool can be cleared at once.
//
//   auto& pool = UnitPools::PoolManager::Instance().Pool();
//   Node& tile = pool.TakeObject(tileTemplate->Root());
//   pool.Restore(tile);
namespace UnitPools {

// What a component does to be as new when its node is taken back.
class IPoolRestorable {
 public:
  virtual ~IPoolRestorable() = default;
  virtual void Restore() = 0;
};

class UnitGroup {  // the copies of one template
 public:
  UnitGroup(const Node& original, bool restores) : restoreComponents(restores), template_(&original) {}
  bool restoreComponents;

  Node& Take(Node& workAnchor);  // one that rests, or a new one
  bool Restore(Node& node, Node& idleAnchor);
  void Clear(bool clearWorkList);  // destroys those that rest, and perhaps the others
  std::size_t Idle() const { return idle_.size(); }
  std::size_t Working() const { return working_.size(); }

 private:
  const Node* template_;
  std::vector<Ref<Node>> idle_, working_;
};

class Pool {
 public:
  Pool(Node& workAnchor, Node& idleAnchor) : workAnchor_(workAnchor), idleAnchor_(idleAnchor) {}

  Node& TakeObject(const Node& original);
  template <class T>
  T* TakeObject(const Node& original) {
    return TakeObject(original).template Get<T>();
  }
  bool Restore(Node& node);  // whether it came from here
  void ClearGroup(const Node& original, bool clearWorkList = false);
  void Clear(bool clearWorkList = false);
  int CreatedCount() const;

  // Whether IPoolRestorable components are restored.
  void SetRestoreComponentsByDefault(bool value, bool applyForAlreadyCreatedGroups);
  void SetRestoreComponentsForObject(const Node& original, bool value) { Group(original).restoreComponents = value; }

 private:
  UnitGroup& Group(const Node& original);
  Node &workAnchor_, &idleAnchor_;
  bool restoreComponentsByDefault_ = true;
  std::map<int, UnitGroup> groups_;  // by the template's instance id
};

class PoolManager {
 public:
  static PoolManager& Instance();
  UnitPools::Pool& Pool() { return MakePool("Pool"); }
  UnitPools::Pool& MakePool(const std::string& name);  // that one, if there is one already
  UnitPools::Pool* GetPool(const std::string& name);
  void ClearPool(const std::string& name, bool clearWorkList = false);
  void ClearGroup(const std::string& name, const Node& original, bool clearWorkList = false);
  Node& WorkAnchor() { return *workAnchor_; }
  Node& IdleAnchor() { return *idleAnchor_; }  // switched off

 private:
  PoolManager();
  Ref<Node> workAnchor_, idleAnchor_;
  std::map<std::string, UnitPools::Pool> pools_;
};
}  // namespace UnitPools
