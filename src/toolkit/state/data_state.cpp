/*
 * Keeps values in a tree of maps and tells listeners when one is set. All parts of a dotted path
 * but the last name the nodes to walk through, the last names the value in the final node. Reading
 * creates no nodes, while storing adds the missing ones. Listeners are matched by the whole path,
 * so setting "a.b" isn't reported to those of "a".
 */
#include "toolkit/state/data_state.h"

namespace {
// The nodes' names and, at the end, the value's: "a..b" has an empty one between.
std::vector<std::string> PartsOf(const std::string& path) {
  std::vector<std::string> parts;
  for (const auto part : std::views::split(path, '.')) parts.emplace_back(part.begin(), part.end());
  // An empty path splits into no parts; one empty name in their place keeps first(size - 1) and
  // back() valid for the callers.
  if (parts.empty()) parts.emplace_back();
  return parts;
}
template <class Leaf>
Leaf* Walk(Leaf& root, std::span<const std::string> names) {
  Leaf* leaf = &root;
  for (const auto& name : names) {
    const auto next = leaf->leaves.find(name);
    if (next == leaf->leaves.end()) return nullptr;
    leaf = &next->second;
  }
  return leaf;
}
}  // namespace

const std::any* DataState::Find(const std::string& valueName) const {
  const auto parts = PartsOf(valueName);
  const auto* leaf = Walk(root_, std::span(parts).first(parts.size() - 1));
  if (!leaf) return nullptr;
  const auto found = leaf->values.find(parts.back());
  return found == leaf->values.end() ? nullptr : &found->second;
}

void DataState::Store(const std::string& valueName, std::any old, std::any value) {
  const auto parts = PartsOf(valueName);
  StateLeaf* leaf = &root_;
  for (const auto& name : std::span(parts).first(parts.size() - 1)) leaf = &leaf->leaves[name];
  leaf->values[parts.back()] = value;
  // The value is in the tree by now, so a callback that reads the path gets the new one.
  // GetListeners returns a copy, so callbacks may add or remove listeners during the loop.
  for (const auto& listener : GetListeners(valueName)) listener.UpdateCallback(old, value);
}

void DataState::Remove(const std::string& valueName) {
  const auto parts = PartsOf(valueName);
  auto* leaf = Walk(root_, std::span(parts).first(parts.size() - 1));
  // With values at "a" and "a.b", removing "a" drops both; with only "a.b", erase returns 0 and
  // the node stays.
  if (leaf && leaf->values.erase(parts.back())) leaf->leaves.erase(parts.back());
}

void DataState::AddListener(const std::string& valueName, Callback callback) {
  listeners_.push_back({currentGroup_, valueName, std::move(callback)});
}
void DataState::RemoveListener(const std::string& valueName) {
  const auto found = std::ranges::find(listeners_, valueName, &StateListener::ListenValue);
  if (found != listeners_.end()) listeners_.erase(found);
}
std::vector<DataState::StateListener> DataState::GetListeners(const std::string& valueName) const {
  std::vector<StateListener> found;
  std::ranges::copy_if(listeners_, std::back_inserter(found),
                       [&](const auto& listener) { return listener.ListenValue == valueName; });
  return found;
}
void DataState::Stop(const std::string& groupName) {
  std::erase_if(listeners_, [&](const auto& listener) { return listener.GroupName == groupName; });
}
