/*
 * Keeps a list of the components that block input and lets Pointer ask, through isOpen, whether it
 * is empty. Without a manager input counts as open.
 */
#include "core/gui/gui_manager.h"

#include "engine/ui/pointer.h"

template struct Registered<GUIManager>;

void GUIManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  Pointer::isOpen = [] {
    const auto manager = InstanceIfExist();
    return !manager || !manager->IsInputBlocked();
  };
}

bool GUIManager::IsInputBlocked() {
  // Done at each question, so a sender destroyed before its InputEnable cannot block for ever.
  std::erase_if(disablesInput_, [](const auto& sender) { return !sender; });  // it went without a word
  return !disablesInput_.empty();
}

void GUIManager::InputDisable(const Component* sender) {
  if (!sender) return;
  const auto manager = Instance();
  if (!manager) return;
  auto& senders = manager->disablesInput_;
  // A sender is listed once however often it asks, so a single InputEnable undoes several
  // InputDisable calls.
  if (std::ranges::find(senders, Ref<const Component>(sender)) != senders.end()) return;
  senders.emplace_back(sender);
  LogInfo("[GUIManager]: InputDisable({})", sender->GetNode().name);
}
void GUIManager::InputEnable(const Component* sender) {
  if (!sender) return;
  const auto manager = InstanceIfExist();
  if (!manager) return;
  if (std::erase(manager->disablesInput_, Ref<const Component>(sender)) > 0)
    LogInfo("[GUIManager]: InputEnable({})", sender->GetNode().name);
}
