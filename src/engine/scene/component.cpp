/*
 * Handles the switching, tasks and destruction of components, the table of their types, and the
 * calls of actions named in data. Changes of state go through the node's Refresh, while EndScope
 * drops subscriptions and cancels tasks.
 */
#include "engine/scene/component.h"

#include "engine/scene/world.h"

World& Component::GetWorld() const { return node_->GetWorld(); }

void Component::SetEnabled(bool on) {
  if (std::exchange(switch_, on) != on && !dying_) node_->Refresh();
}

void Component::Start(Task<> task, std::source_location where) {
  if (!Alive()) return;  // it destroyed its own component before its first wait
  hasTasks_ = true;
  Tasks::Main().Own(std::move(task).Release(), Id(), inOnEnable_, where);
}

void Component::EndScope(bool forGood) {
  // The lists are emptied before their subscriptions die at the end of the function, so code run
  // by that finds the members already clear.
  const auto untilDisable = std::exchange(untilDisable_, {});
  const auto untilDestroy = forGood ? std::exchange(untilDestroy_, {}) : std::vector<Subscription>{};
  if (hasTasks_) Tasks::Main().Cancel(Id(), !forGood);
}

void Component::Destroy() {
  if (dying_ || node_->dying_) return;
  // Set before Refresh, so that a second Destroy from within OnDisable returns at once.
  dying_ = true;
  node_->Refresh();      // OnDisable, while references still work
  if (!Alive()) return;  // it destroyed the node
  EndScope(true);
  Die();
  if (node_->world_) node_->world_->dyingComponents_.push_back(this);
}

std::map<std::string_view, const ComponentType*>& ComponentTypes() {
  // Created at the first call, so registrations during static initialisation find it ready in
  // whatever order they run.
  static std::map<std::string_view, const ComponentType*> types;
  return types;
}

Component* ActionCall::Target() const {
  if (!node) return nullptr;
  for (Component* component : node->GetAllInChildren<Component>(Node::Inactive::Include)) {
    if (&component->GetNode() != node.Get()) break;  // its own come first
    for (const auto& [name, method] : component->GetType().actions)
      if (name == action) return component;
  }
  return nullptr;
}
void ActionCall::operator()() const {
  Component* target = Target();
  if (!target) return;
  const auto& actions = target->GetType().actions;
  // The search can't fail, since Target returns only a component that has this action.
  const auto found = std::ranges::find(actions, std::string_view(action), &ActionTable::value_type::first);
  (target->*found->second)();
}
std::string ActionCall::Problem() const {
  return action.empty() || Target() ? "" : "the node has no action \"" + action + "\"";
}
