#include "core/pools/object_pool.h"

#include "engine/scene/world.h"

template struct Registered<ObjectPool>;
template struct Registered<PoolableObjectInfo>;
template struct Registered<PoolManager>;

void ObjectPool::OnStart() {
  for (int i = 0; i < preInstantiateCount; ++i) Push(CreateNewObject());
}

Node& ObjectPool::CreateNewObject() {
  const Node* original = TemplateNode();
  if (!original) throw std::logic_error("Missing prefab in pool : " + GetNode().name);
  Node& node = GetWorld().Instantiate(*original, GetNode());
  auto* info = node.Get<PoolableObjectInfo>();
  if (!info) info = &node.Add<PoolableObjectInfo>();
  info->pool_ = this;
  return node;
}

Node* ObjectPool::Pop(const std::function<void(Node&)>& preAction) {
  std::erase_if(idle_, [](const Ref<Node>& node) { return !node; });  // somebody destroyed it while it rested
  Node* node = nullptr;
  if (!idle_.empty()) {
    node = idle_.back().Get();
    idle_.pop_back();
  } else if (autoExtend) {
    node = &CreateNewObject();
  }
  if (!node) return nullptr;
  auto& info = *node->Get<PoolableObjectInfo>();
  info.inPool_ = false;
  ++info.uses_;
  node->SetActive(true);
  if (preAction) preAction(*node);
  for (auto* callback : node->GetAllInChildren<IPoolCallback>()) callback->OnCreateFromPool();
  for (auto* callback : node->GetAllInChildren<IPoolCallback>())
    if (dynamic_cast<Component&>(*callback).GetNode().Id() == node->Id()) callback->OnPop();
  return node;
}

void ObjectPool::Push(Node& node) {
  const Ref<Node> kept = &node;
  node.Get<PoolableObjectInfo>()->inPool_ = true;
  // Effects below something hidden go home too.
  for (auto* callback : node.GetAllInChildren<IPoolCallback>(Node::Inactive::Include)) callback->OnReturnToPool();
  for (auto* callback : node.GetAllInChildren<IPoolCallback>())
    if (dynamic_cast<Component&>(*callback).GetNode().Id() == node.Id()) callback->OnPush();
  if (!kept) return;
  node.SetActive(false);
  if (node.Parent() != &GetNode()) node.SetParent(GetNode(), Keep::Local);
  idle_.emplace_back(&node);
}

void PoolableObjectInfo::ReturnToPool() {
  if (!inPool_ && pool_) pool_->Push(GetNode());
}

void PoolManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  for (ObjectPool* pool : GetNode().GetAllInChildren<ObjectPool>()) {
    const Node* original = pool->TemplateNode();
    if (!original) {
      CustomDebug::LogError("Missing prefab in pool : {}", pool->GetNode().name);
    } else if (!pools_.emplace(original->InstanceId(), pool).second) {
      CustomDebug::LogError("Duplicate : {}", original->name);
    }
  }
}
ObjectPool* PoolManager::FindPool(const Node& node) const {
  const auto found = pools_.find(node.InstanceId());
  return found == pools_.end() ? nullptr : found->second.Get();
}
ObjectPool& PoolManager::PoolForObject(const Node& node) {
  if (ObjectPool* pool = FindPool(node)) return *pool;
  Node& place = GetNode().AddChild(node.name + "Pool");
  auto& pool = place.Add<ObjectPool>([&](ObjectPool& p) { p.SetTemplate(node); });
  pools_[node.InstanceId()] = &pool;
  return pool;
}
void PoolManager::RemoveObjectPool(const ObjectPool& pool) {
  std::erase_if(pools_, [&](const auto& entry) { return entry.second == &pool; });
}

void ObjectPoolHelper::ReturnToPool(Node& node) {
  if (auto* info = node.Get<PoolableObjectInfo>()) {
    info->ReturnToPool();
  } else {
    node.Destroy();
  }
}

Node& ObjectPoolHelper::Clone(const Node& original, bool autocreatepool, const std::function<void(Node&)>& preAction) {
  const auto pools = PoolManager::Instance();
  ObjectPool* pool = autocreatepool ? &pools->PoolForObject(original) : pools->FindPool(original);
  if (Node* node = pool ? pool->Pop(preAction) : nullptr) return *node;
  return World::Current().Instantiate(original, World::Current().Root());
}
