/*
 * Moves a list of nodes along with an offset, each at its own share: at 0.5 an offset of -10 moves
 * a node by -5.
 */
#include "gameplay/level/parallax_objects.h"

#include "engine/scene/node.h"

template struct Registered<ParallaxObjects>;

void ParallaxObjects::AddParallaxObject(Node& object, float speedCoefficient) {
  object.SetParent(GetNode());
  objects_.push_back({speedCoefficient, &object});
}
bool ParallaxObjects::RemoveParallaxObject(const Node& object) {
  const auto found = std::ranges::find_if(objects_, [&](const auto& entry) { return entry.object.Get() == &object; });
  if (found == objects_.end()) return false;
  objects_.erase(found);
  // The node itself lives on, still a child of this one.
  return true;
}
void ParallaxObjects::UpdateParallaxObjects(Vec2 offset) {
  // Drops destroyed nodes first, because the loop below uses each without a check.
  std::erase_if(objects_, [](const auto& entry) { return !entry.object; });
  for (const auto& [speed, object] : objects_) object->SetWorldPosition(object->WorldPosition() + offset * speed);
}
