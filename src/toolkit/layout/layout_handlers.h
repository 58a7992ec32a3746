#pragma once
#include "toolkit/layout/layout_cell.h"

class BoxCollider;
class Drawable;

// Fits what is drawn in the world into a cell.
class GUIMesh : public Component, public ILayoutCellHandler {
 public:
  Ref<Drawable> meshRenderer;  // else the one on its own node
  bool isUniformScale = true;
  REFLECT(GUIMesh, (meshRenderer, .optional = true), isUniformScale)
  void RepositionForCell(const LayoutCellInfo& info) override;

 private:
  Vec2 meshSize_;  // unscaled; 0 until measured
};

// Makes what can be hit as large as its cell, or as another one that it also moves to.
class GUICellColliderSetter : public Component, public ILayoutCellHandler {
 public:
  Ref<GUILayoutCell> rePositionPlace;
  Ref<BoxCollider> settedCollider;  // else the one on its own node
  float sizeMultiplier = 1;
  REFLECT(GUICellColliderSetter, (rePositionPlace, .optional = true), (settedCollider, .optional = true),
          sizeMultiplier)
  void RepositionForCell(const LayoutCellInfo& info) override;
};

// The same with a factor for each side.
class ColliderResizer : public Component, public ILayoutCellHandler {
 public:
  float yCoof = 1, xCoof = 1;
  Ref<BoxCollider> settedCollider;
  REFLECT(ColliderResizer, yCoof, xCoof, (settedCollider, .optional = true))
  void RepositionForCell(const LayoutCellInfo& info) override;
};
