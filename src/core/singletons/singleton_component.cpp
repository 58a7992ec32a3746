/*
 * Finds or makes the shared parent node of singletons created on demand.
 */
#include "core/singletons/singleton_component.h"

Node& AutoSingletonsRoot() {
  Node& persistent = World::Current().Persistent();
  Node* root = persistent.Find("AutoSingletons");
  return root ? *root : persistent.AddChild("AutoSingletons");
}
