/*
 * Keeps a tree of nodes whose poses are worked out on demand and whose component hooks follow
 * activity. Setting a pose only marks the subtree as moved; the next read of a world pose
 * recomputes what it needs, parents first. A change of parent, switch or life leads to Refresh,
 * which brings the hooks below in line. Destroying goes in two stages: dying nodes refuse
 * additions but references to them still work, then Die makes those references null while the
 * memory waits for the world. Copying builds a subtree without running hooks and then redirects
 * its inner references.
 */
#include "engine/scene/node.h"

#include "engine/scene/world.h"

// ---- poses ----
const Pose& Node::WorldPose() const {
  // Recursion stops at the first ancestor whose cached pose still holds. Reading a child clears
  // the flag of its ancestors as well, so a moved node never has an unmoved descendant; the early
  // return in Moved relies on this.
  if (moved_) {
    worldPose_ = parent_ ? parent_->WorldPose() * local_ : local_;
    moved_ = false;
  }
  return worldPose_;
}
void Node::Moved() {
  if (std::exchange(moved_, true)) return;  // everything below has moved already
  for (const auto& child : children_) child->Moved();
}
void Node::SetLocal(const Pose& pose) {
  if (local_ == pose) return;
  local_ = pose;
  Moved();
}
void Node::SetPosition(Vec2 position) {
  auto pose = local_;
  pose.position = position;
  SetLocal(pose);
}
void Node::SetAngle(float degrees) {
  auto pose = local_;
  pose.angle = degrees;
  SetLocal(pose);
}
void Node::SetScale(Vec2 scale) {
  auto pose = local_;
  pose.scale = scale;
  SetLocal(pose);
}
void Node::SetWorldPose(const Pose& pose) { SetLocal(parent_ ? parent_->WorldPose().LocalOf(pose) : pose); }
void Node::SetWorldPosition(Vec2 position) { SetPosition(parent_ ? parent_->WorldPose().ToLocal(position) : position); }

// ---- the tree ----
void Node::MustLive() const {
  if (dying_) throw std::logic_error("node " + name + " is being destroyed and takes nothing in");
}
World& Node::GetWorld() const {
  if (!world_) throw std::logic_error("node " + name + " belongs to a template, not to a world");
  return *world_;
}
// No Refresh is needed: a new node has no components, so setting its world and activity is enough.
Node& Node::AddChild(std::string childName) {
  MustLive();
  auto& child = *children_.emplace_back(std::make_unique<Node>(std::move(childName)));
  child.parent_ = this;
  child.SetWorld(world_);
  child.UpdateActivity();
  return child;
}
void Node::SetParent(Node& parent, Keep keep) {
  MustLive();
  if (!parent_) throw std::logic_error("the root cannot be moved");
  // Walking up from the new parent catches both a move into the node's own subtree, which would
  // close a circle, and a move under anything that is dying.
  for (const Node* n = &parent; n; n = n->parent_)
    if (n == this || n->dying_) throw std::logic_error("cannot move node " + name + " there");
  // A copy, taken before the links change, because WorldPose is computed through parent_.
  const Pose world = WorldPose();
  auto& from = parent_->children_;
  const auto found = std::ranges::find(from, this, &std::unique_ptr<Node>::get);
  // Ownership leaves the list before the entry is erased; otherwise the erase would delete this
  // node.
  auto self = std::move(*found);
  from.erase(found);  // first: the new parent may be the old one
  parent.children_.push_back(std::move(self));
  parent_ = &parent;
  ++treeVersion_;
  if (keep == Keep::World) local_ = parent.WorldPose().LocalOf(world);
  moved_ = false;
  Moved();
  // Comes last, since hooks may run here and must find the list, parent and pose already settled.
  Refresh();
}
// Dead siblings that still sit in the list are not counted. A node without a parent gets 0.
std::size_t Node::SiblingIndex() const {
  std::size_t index = 0;
  if (parent_)
    for (const Node& sibling : parent_->Children()) {
      if (&sibling == this) break;
      ++index;
    }
  return index;
}
void Node::SetSiblingIndex(std::size_t index) {
  if (!parent_) return;
  auto& all = parent_->children_;
  const auto found = std::ranges::find(all, this, &std::unique_ptr<Node>::get);
  auto self = std::move(*found);
  all.erase(found);
  auto place = all.begin();
  // The index counts living siblings only, as SiblingIndex does, and dead ones are stepped over.
  // With A, dead X, B, C, moving C to 1 passes A (index becomes 0), passes X, stops at B and gives
  // A, X, C, B.
  while (place != all.end() && (index > 0 || !(*place)->Alive())) {
    if ((*place)->Alive()) --index;
    ++place;
  }
  all.insert(place, std::move(self));
}
Node* Node::Find(std::string_view path) {
  if (path.empty()) return this;
  // For "Panel/Ok" the slash is at 5: the child "Panel" is asked for "Ok". Without a slash both
  // positions are clamped to the length, so the rest is "" and the child returns itself. The first
  // child with a matching name decides; a later one of the same name is not tried.
  const auto slash = std::min(path.find('/'), path.size());
  for (Node& child : Children())
    if (child.name == path.substr(0, slash)) return child.Find(path.substr(std::min(slash + 1, path.size())));
  return nullptr;
}
void Node::SetWorld(World* world) {
  world_ = world;
  for (const auto& child : children_) child->SetWorld(world);
}

// ---- life ----
void Node::SetActive(bool on) {
  if (std::exchange(active_, on) != on && !dying_) Refresh();
}
// A parent is settled before its children, which read its activeInTree_. Without a world a node is
// never active.
void Node::UpdateActivity() {
  activeInTree_ = world_ && active_ && !dying_ && (!parent_ || parent_->activeInTree_);
  for (const auto& child : children_) child->UpdateActivity();
}
// Runs no hooks. The caller can still set fields and switches, and a later Refresh does the rest.
Component& Node::Attach(const ComponentType& type) {
  MustLive();
  auto& component = *components_.emplace_back(type.create());
  component.type_ = &type;
  component.node_ = this;
  return component;
}
// Parents come before children, and this order carries over to the hooks. Refs are gathered
// because a hook may kill a component further down the list.
void Node::Collect(std::vector<Ref<Component>>& all) const {
  for (const auto& c : components_)
    if (c->Alive()) all.emplace_back(c.get());
  for (const auto& child : children_) child->Collect(all);
}

// One pass per hook over the whole tree: in OnEnable every neighbour has had its OnCreate. Any hook
// may create, destroy, move or switch anything, so each pass looks again at what it is about to call.
void Node::Refresh() {
  if (!world_) return;
  UpdateActivity();
  std::vector<Ref<Component>> all;
  Collect(all);
  // The flag is set before the call, here and for the other hooks, so that a Refresh started
  // inside a hook does not call the same one again.
  for (const auto& c : all)
    if (c && !std::exchange(c->constructed_, true))
      World::Guard(*c, "Construct", [&] { c->Construct(world_->services_); });

  const auto shouldRun = [](const Component& c) { return c.switch_ && !c.dying_ && c.node_->activeInTree_; };
  // Whatever has to stop is stopped before anything new is created or enabled.
  for (const auto& c : all) {
    if (!c || !c->running_ || shouldRun(*c)) continue;
    Component& kept = *c;  // the hook may destroy it; its memory stays until the end of the step
    kept.running_ = false;
    World::Guard(kept, "OnDisable", [&] { kept.OnDisable(); });
    kept.EndScope(false);
  }
  for (const auto& c : all) {
    // Asks only for an active node, not for the component's own switch: a component that is
    // switched off still gets OnCreate.
    if (!c || c->created_ || !c->node_->activeInTree_) continue;
    c->created_ = true;
    World::Guard(*c, "OnCreate", [&] { c->OnCreate(); });
  }
  for (const auto& c : all) {
    // Without the check of created_, a component activated by a hook after its turn in the
    // previous pass could be enabled before it was created.
    if (!c || c->running_ || !c->created_ || !shouldRun(*c)) continue;
    Component& kept = *c;
    kept.running_ = kept.inOnEnable_ = true;
    World::Guard(kept, "OnEnable", [&] { kept.OnEnable(); });
    kept.inOnEnable_ = false;
    // If OnEnable deactivates its own node, a nested Refresh has already cleared running_ and
    // called OnDisable, so the component must not be enlisted.
    if (kept.running_) {
      world_->Enlist(kept);
    } else {
      kept.EndScope(false);  // it switched itself off and then went on subscribing
    }
  }
}

void Node::MarkDying() {
  dying_ = true;
  for (const auto& child : children_) child->MarkDying();
}
void Node::DieWithChildren() {
  Die();
  for (const auto& child : children_) child->DieWithChildren();
}
void Node::Destroy() {
  if (dying_) return;
  if (!world_) throw std::logic_error("node " + name + " belongs to a template and cannot be destroyed");
  // The whole subtree is marked before the first hook, so no OnDisable can add children or
  // components anywhere in it.
  MarkDying();
  Refresh();             // OnDisable, while references still work
  if (!Alive()) return;  // one of them destroyed a parent
  std::vector<Ref<Component>> all;
  Collect(all);
  for (const auto& c : all) {
    Component& kept = *c;
    kept.dying_ = true;
    kept.EndScope(true);
    kept.Die();
  }
  // Nodes die after all their components. Nothing is freed here: each node still sits in its
  // parent's children_.
  DieWithChildren();
  // Only the top node is listed, because it owns everything below it.
  world_->dyingNodes_.push_back(this);
}

// ---- copies ----
namespace {
using Copies = std::unordered_map<std::uint32_t, Object*>;

// Points every reference that led into the original at the copy's own part.
void Remap(void* value, const Type& type, const Copies& copies) {
  struct Remapper : FieldVisitor {
    const Copies& copies;
    explicit Remapper(const Copies& c) : copies(c) {}
    void On(const char*, void* field, const Type& t, const Marks&) override { Remap(field, t, copies); }
  };
  if (type.kind == Kind::Reference) {
    // The table is keyed by the original's slot. A reference to something outside the copied
    // subtree is not found and keeps its target.
    const auto found = copies.find(type.referred(value).slot);
    if (found != copies.end()) type.referTo(value, found->second);
  } else if (type.kind == Kind::Struct) {
    Remapper remapper(copies);
    type.visit(value, remapper);
  } else if (type.each) {
    // The callback captures nothing, so the element type and the table travel through the void
    // pointer.
    struct Context {
      const Type& element;
      const Copies& copies;
    } context{*type.element(), copies};
    type.each(value, &context, [](void* c, std::string_view, void* element) {
      Remap(element, static_cast<Context*>(c)->element, static_cast<Context*>(c)->copies);
    });
  }
}

// Fields are paired by position: the first visit lists the addresses in the source, the second
// assigns to the target in the same order. Both visits must use the same type.
void CopyFields(void* from, void* to, const Type& type) {
  struct Lister : FieldVisitor {
    std::vector<void*> fields;
    void On(const char*, void* field, const Type&, const Marks&) override { fields.push_back(field); }
  } source;
  struct Copier : FieldVisitor {
    const std::vector<void*>& from;
    std::size_t next = 0;
    explicit Copier(const std::vector<void*>& f) : from(f) {}
    void On(const char*, void* field, const Type& t, const Marks&) override { t.assign(field, from[next++]); }
  } copier(source.fields);
  type.visit(from, source);
  type.visit(to, copier);
}
}  // namespace

Node& Node::CopyTo(Node& parent, Copies& copies) const {
  Node& copy = *parent.children_.emplace_back(std::make_unique<Node>(name));
  copy.parent_ = &parent;
  copy.local_ = local_;
  copy.active_ = active_;
  copy.layer = layer;
  // Notes which copy stands for which original. References copied below still lead to the
  // originals until Remap has run.
  copies[Id().slot] = &copy;
  for (const auto& c : components_) {
    if (!c->Alive()) continue;
    Component& twin = copy.Attach(*c->type_);
    twin.switch_ = c->switch_;
    copies[c->Id().slot] = &twin;
    CopyFields(c->Data(), twin.Data(), c->type_->fields);
  }
  for (const Node& child : Children()) child.CopyTo(copy, copies);
  return copy;
}
Node& Node::CopyTo(Node& parent) const {
  Copies copies;
  Node& copy = CopyTo(parent, copies);
  // Remapping waits until the whole subtree is copied, since a field may refer to a node or
  // component that comes later.
  std::vector<Ref<Component>> all;
  copy.Collect(all);
  for (const auto& c : all) Remap(c->Data(), c->GetType().fields, copies);
  return copy;
}
