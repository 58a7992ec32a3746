/*
 * Keeps copies of templates for reuse, grouped by the template's instance id. A copy moves between
 * a group's working and idle lists and, in step with that, between two anchor nodes that the
 * manager's pools share. The manager finds pools by name and is built anew, without its old pools,
 * once its anchors are gone.
 */
#include "toolkit/scene/unit_pool.h"

using namespace UnitPools;

Node& UnitGroup::Take(Node& workAnchor) {
  // Resting nodes may have been destroyed elsewhere; dropping their empty references makes sure
  // that the front one is alive.
  std::erase_if(idle_, [](const auto& node) { return !node; });
  Ref<Node> node;
  if (idle_.empty()) {
    node = &World::Current().Instantiate(*template_, workAnchor);
  } else {
    // Restore appends at the back, so the copy that has rested longest is taken first.
    node = idle_.front();
    idle_.erase(idle_.begin());
    node->SetParent(workAnchor, Keep::Local);
  }
  working_.push_back(node);
  return *node;
}
bool UnitGroup::Restore(Node& node, Node& idleAnchor) {
  const auto found = std::ranges::find(working_, Ref<Node>(&node));
  // A node that is foreign or already restored isn't in the working list, so it can't enter the
  // idle list twice.
  if (found == working_.end()) return false;
  working_.erase(found);
  // Components are restored while the node still hangs where it was used, before it moves below
  // the inactive anchor.
  if (restoreComponents) node.ForEach<IPoolRestorable>([](IPoolRestorable& component) { component.Restore(); });
  node.SetParent(idleAnchor, Keep::Local);
  idle_.emplace_back(&node);
  return true;
}
void UnitGroup::Clear(bool clearWorkList) {
  for (auto* nodes : {&idle_, &working_}) {
    if (nodes == &working_ && !clearWorkList) continue;
    // The list is emptied before its nodes are destroyed, so whatever their destruction sets off
    // can't disturb the loop.
    for (const auto& node : std::exchange(*nodes, {}))
      if (node) node->Destroy();
  }
}

UnitGroup& Pool::Group(const Node& original) {
  // The default is handed over just when the group is made; an existing group keeps its own
  // setting.
  return groups_.try_emplace(original.InstanceId(), original, restoreComponentsByDefault_).first->second;
}
Node& Pool::TakeObject(const Node& original) { return Group(original).Take(workAnchor_); }
bool Pool::Restore(Node& node) {
  return std::ranges::any_of(groups_, [&](auto& entry) { return entry.second.Restore(node, idleAnchor_); });
}
void Pool::ClearGroup(const Node& original, bool clearWorkList) {
  const auto found = groups_.find(original.InstanceId());
  if (found == groups_.end()) return;
  found->second.Clear(clearWorkList);
  // A group with copies at work must stay, or Restore would no longer recognise them. With 3 idle
  // and 2 working copies and `clearWorkList` false, the 3 are destroyed and the group remains with
  // 2. Erasing a group also drops its own restore setting.
  if (found->second.Working() == 0) groups_.erase(found);
}
void Pool::Clear(bool clearWorkList) {
  for (auto& [id, group] : groups_) group.Clear(clearWorkList);
  std::erase_if(groups_, [](const auto& entry) { return entry.second.Working() == 0; });
}
int Pool::CreatedCount() const {
  std::size_t count = 0;
  for (const auto& [id, group] : groups_) count += group.Idle() + group.Working();
  return static_cast<int>(count);
}
void Pool::SetRestoreComponentsByDefault(bool value, bool applyForAlreadyCreatedGroups) {
  restoreComponentsByDefault_ = value;
  if (!applyForAlreadyCreatedGroups) return;
  for (auto& [id, group] : groups_) group.restoreComponents = value;
}

PoolManager::PoolManager() {
  Node& node = World::Current().Persistent().AddChild("PoolManager");
  workAnchor_ = &node.AddChild("Work");
  idleAnchor_ = &node.AddChild("Idle");
  // What is put below this anchor becomes inactive in the tree without its own switch being
  // touched.
  idleAnchor_->SetActive(false);
}
PoolManager& PoolManager::Instance() {
  static std::optional<PoolManager> manager;
  if (!manager || !manager->workAnchor_) manager = PoolManager();  // the world it served has ended
  return *manager;
}
UnitPools::Pool& PoolManager::MakePool(const std::string& name) {
  // A map's entries don't move when others are added, so the reference stays good as more pools
  // are made.
  return pools_.try_emplace(name, *workAnchor_, *idleAnchor_).first->second;
}
UnitPools::Pool* PoolManager::GetPool(const std::string& name) {
  const auto found = pools_.find(name);
  return found == pools_.end() ? nullptr : &found->second;
}
void PoolManager::ClearPool(const std::string& name, bool clearWorkList) {
  if (auto* pool = GetPool(name)) pool->Clear(clearWorkList);
}
void PoolManager::ClearGroup(const std::string& name, const Node& original, bool clearWorkList) {
  if (auto* pool = GetPool(name)) pool->ClearGroup(original, clearWorkList);
}
