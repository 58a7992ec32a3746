#pragma once
#include <optional>
#include <string>

#include "engine/scene/world.h"

// Small operations on nodes.

void SetLocalPositionX(Node& node, float value);
void SetLocalPositionY(Node& node, float value);
void SetLocalPositionZ(Node& node, float value);
void SetGlobalPositionX(Node& node, float value);
void SetGlobalPositionY(Node& node, float value);
void SetGlobalPositionZ(Node& node, float value);
std::string FullTransformName(const Node* node);  // "/Root/Child/Node"

void LocalReset(Node& node, float z = 0);   // to the parent's place, upright, in its own size
void GlobalReset(Node& node, float z = 0);  // so in the world
void SetGlobalScale(Node& node, Vec2 scale);
void FillParent(Node& node);                               // an element of the interface; others stay as they are
Node& Instantiate(const std::string& path, Node& parent);  // a template of assets/

void SetLayerRecursively(Node& node, Layer newLayer);
void SetSortingLayerRecursively(Node& node, int newLayer, std::optional<int> newOrder = {});

// The nearest of the node's parents that is active and has one.
template <class T>
T* GetComponentOnlyInParent(const Node& node) {
  for (const Node* parent = node.Parent(); parent; parent = parent->Parent())
    if (T* found = parent->IsActiveInTree() ? parent->Get<T>() : nullptr) return found;
  return nullptr;
}
// The one that is known already, else the node's own, else a new one.
template <class T>
T& GetRequiredComponent(Node& node, Ref<T>& component) {
  if (!component) component = node.Get<T>();
  if (!component) component = &node.Add<T>();
  return *component;
}
// A scene's component: an active one, if there is any.
template <class T>
T* GetRootComponent(const Node& scene) {
  T* active = scene.GetInChildren<T>();
  return active ? active : scene.GetInChildren<T>(Node::Inactive::Include);
}
