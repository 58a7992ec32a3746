/*
 * Keeps the plug-ins in chunks by layer and tells them apart by their exact class, which adding,
 * looking up and removing all compare.
 */
#include "toolkit/app/app_host_plugins.h"

#include "engine/reflect/type_name.h"

namespace {
std::type_index ClassOf(const std::shared_ptr<IAppHostPlugin>& plugin) {
  // typeid of the object gives its run-time class; typeid of the pointer would be the same for all
  // plug-ins.
  const auto& object = *plugin;
  return typeid(object);
}
}  // namespace

void AppHostPlugins::Add(std::shared_ptr<IAppHostPlugin> plugin) {
  const auto type = ClassOf(plugin);
  if (Find(type))
    throw std::logic_error(fmt::format("Failed to add plugin of type '{}' because it already exists.", TypeName(type)));
  auto& chunk = chunks_[plugin->Layer()];
  chunk.push_back(std::move(plugin));
}
IAppHostPlugin* AppHostPlugins::Find(std::type_index type) const {
  for (const auto& [layer, chunk] : chunks_)
    if (const auto found = std::ranges::find(chunk, type, ClassOf); found != chunk.end()) return found->get();
  return nullptr;
}
bool AppHostPlugins::Remove(std::type_index type) {
  const bool isFound = Find(type) != nullptr;
  for (auto& [layer, chunk] : chunks_) std::erase_if(chunk, [&](const auto& one) { return ClassOf(one) == type; });
  // An emptied layer goes too, so Chunks lists only layers that have plug-ins.
  std::erase_if(chunks_, [](const auto& entry) { return entry.second.empty(); });
  return isFound;
}
