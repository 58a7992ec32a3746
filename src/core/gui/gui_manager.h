#pragma once
#include "core/singletons/singleton_component.h"

// Blocks the player's input while at least one component asks for it. Each names itself, so
// overlapping animations never unblock each other.
class GUIManager : public SingletonComponent<GUIManager> {
 public:
  REFLECT(GUIManager)
  static void InputDisable(const Component* sender);
  static void InputEnable(const Component* sender);
  bool IsInputBlocked();

  static constexpr float GUIMultiplier = 1;

 protected:
  void RegisterInstance() override;

 private:
  std::vector<Ref<const Component>> disablesInput_;
};
