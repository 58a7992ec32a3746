/*
 * Keeps the list of enabled drawables, gives each its sorting key and finds the canvas above it,
 * searching again only after the node tree has changed.
 */
#include "engine/render/drawable.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

std::vector<Drawable*>& Drawable::All() {
  static std::vector<Drawable*> all;
  return all;
}
void Drawable::OnEnable() {
  // Forces a new search at the next GetCanvas.
  treeVersion_ = -1;
  All().push_back(this);
}
std::tuple<int, int, float> Drawable::Depth() const { return {sortingLayer, order, GetNode().WorldPose().z}; }
void Drawable::OnDisable() { std::erase(All(), this); }

Canvas* Drawable::GetCanvas() const {
  // The exchange stores the current version and yields the old one; null is remembered too.
  if (std::exchange(treeVersion_, Node::TreeVersion()) == Node::TreeVersion()) return canvas_;
  const Node* from = &GetNode();
  // A canvas starts at its parent, or it would find itself.
  if (dynamic_cast<const Canvas*>(this)) from = from->Parent();
  canvas_ = from ? from->GetInParents<Canvas>() : nullptr;
  return canvas_;
}
