/*
 * Edits one aspect of a node at a time by reading its present state, replacing a part and writing
 * the whole back. The x and y setters go through the 2D position, while those for z go through the
 * pose. Some functions work on the one node, others go down the tree below it.
 */
#include "toolkit/scene/node_utility.h"

#include "engine/render/drawable.h"
#include "engine/scene/template.h"
#include "engine/ui/ui_rect.h"

void SetLocalPositionX(Node& node, float value) { node.SetPosition({value, node.Position().y}); }
void SetLocalPositionY(Node& node, float value) { node.SetPosition({node.Position().x, value}); }
void SetLocalPositionZ(Node& node, float value) {
  Pose pose = node.Local();
  pose.z = value;
  node.SetLocal(pose);
}
void SetGlobalPositionX(Node& node, float value) { node.SetWorldPosition({value, node.WorldPosition().y}); }
void SetGlobalPositionY(Node& node, float value) { node.SetWorldPosition({node.WorldPosition().x, value}); }
void SetGlobalPositionZ(Node& node, float value) {
  Pose pose = node.WorldPose();
  pose.z = value;
  node.SetWorldPose(pose);
}
std::string FullTransformName(const Node* node) {
  // The recursion climbs to the root, whose missing parent gives an empty text: a root "A" becomes
  // "/A" and its child "B" "/A/B".
  return node ? FullTransformName(node->Parent()) + "/" + node->name : "";
}

void LocalReset(Node& node, float z) { node.SetLocal({.z = z}); }
void GlobalReset(Node& node, float z) {
  node.SetWorldPose({.z = z});
  SetGlobalScale(node, {1, 1});
}
void SetGlobalScale(Node& node, Vec2 scale) {
  // With its own scale at 1, the world scale read next is what the parents contribute. If that is
  // 2 and 3 is wanted, the node gets 3 / 2 = 1.5.
  node.SetScale({1, 1});
  const Vec2 world = node.WorldPose().scale;
  // Below something flat no scale is right; the greatest one stays a number.
  const auto share = [](float wanted, float given) {
    // Dividing by the smallest normal float instead of 0 turns a wanted 1 into about 8.5e37, not
    // infinity.
    return wanted / (given == 0 ? std::numeric_limits<float>::min() : given);
  };
  node.SetScale({share(scale.x, world.x), share(scale.y, world.y)});
}
void FillParent(Node& node) {
  auto* rect = node.Get<UiRect>();
  if (!rect) return;
  rect->anchor = {{0, 0}, {1, 1}};
  rect->position = rect->size = {};
  node.SetScale({1, 1});
}
Node& Instantiate(const std::string& path, Node& parent) {
  return parent.GetWorld().Instantiate(*Asset<Template>(path), parent);
}

void SetLayerRecursively(Node& node, Layer newLayer) {
  node.layer = newLayer;
  for (Node& child : node.Children()) SetLayerRecursively(child, newLayer);
}
void SetSortingLayerRecursively(Node& node, int newLayer, std::optional<int> newOrder) {
  // Inactive nodes are included, so parts switched on later are in the new layer too.
  for (Drawable* drawable : node.GetAllInChildren<Drawable>(Node::Inactive::Include)) {
    drawable->sortingLayer = newLayer;
    if (newOrder) drawable->order = *newOrder;
  }
}
