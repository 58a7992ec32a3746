#pragma once
#include <functional>
#include <map>
#include <vector>

#include "core/singletons/singleton_component.h"
#include "engine/scene/template.h"

// Nodes that come and go many times in a match are recycled. A pool holds the copies of one
// template; PoolManager knows every pool. Copies are never destroyed by their pool.
//
//   Node* stone = PoolManager::Instance()->PoolForObject(stoneTemplate->Root()).Pop();
//   ObjectPoolHelper::ReturnToPool(*stone);

// What components of a pooled node, or below it, may do when it is taken and returned. OnPop and
// OnPush reach only those on the node itself.
class IPoolCallback {
 public:
  virtual ~IPoolCallback() = default;
  virtual void OnCreateFromPool() {}
  virtual void OnReturnToPool() {}
  virtual void OnPop() {}
  virtual void OnPush() {}
};

class ObjectPool : public Component {
 public:
  int preInstantiateCount = 0;
  bool autoExtend = true;
  Asset<Template> templateAsset;  // for pools that are authored in a scene
  REFLECT(ObjectPool, preInstantiateCount, autoExtend, (templateAsset, .optional = true))

  // The template may be a template asset's root or a living node; it must outlive the pool.
  void SetTemplate(const Node& node) { template_ = &node; }
  const Node* TemplateNode() const { return template_ ? template_ : templateAsset ? &templateAsset->Root() : nullptr; }

  void OnStart() override;
  // Null when the pool is empty and may not extend. `preAction` sees the node before any callback.
  Node* Pop(const std::function<void(Node&)>& preAction = {});
  void Push(Node& node);
  int GetObjectsCount() const { return static_cast<int>(idle_.size()); }

 private:
  Node& CreateNewObject();
  const Node* template_ = nullptr;
  std::vector<Ref<Node>> idle_;
};

// Sits on every node that a pool made and knows the way back.
class PoolableObjectInfo : public Component {
 public:
  REFLECT(PoolableObjectInfo)
  void ReturnToPool();  // a second time is harmless
  bool IsInPool() const { return inPool_; }
  int Uses() const { return uses_; }  // how often it was taken

 private:
  friend class ObjectPool;
  Ref<ObjectPool> pool_;
  bool inPool_ = false;
  int uses_ = 0;
};

class PoolManager : public SingletonComponent<PoolManager> {
 public:
  REFLECT(PoolManager)
  ObjectPool* FindPool(const Node& node) const;
  ObjectPool& PoolForObject(const Node& node);    // made when there is none
  void RemoveObjectPool(const ObjectPool& pool);  // forgets it; its nodes stay

 protected:
  void RegisterInstance() override;  // takes in the pools authored below its node

 private:
  std::map<int, Ref<ObjectPool>> pools_;  // by the template's instance id
};

namespace ObjectPoolHelper {
void ReturnToPool(Node& node);  // destroys what no pool made
template <class T>
void ReturnToPool(const Ref<T>& component) {
  if (component) ReturnToPool(component->GetNode());
}
// From the template's pool; when it has none and none is to be made, simply a new one.
Node& Clone(const Node& original, bool autocreatepool = true, const std::function<void(Node&)>& preAction = {});
template <class T>
T* InstantiateFromPool(const Node& original, Node* parent, bool createPool = true,
                       const std::function<void(Node&)>& preAction = {}) {
  Node& node = Clone(original, createPool, preAction);
  if (parent) node.SetParent(*parent, Keep::Local);
  return node.Get<T>();
}
}  // namespace ObjectPoolHelper
