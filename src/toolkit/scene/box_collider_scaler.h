#pragma once
#include "engine/physics/collider.h"
#include "engine/ui/ui_rect.h"

// Keeps a box collider as large as the rectangle of its element.
class Box2dColliderScaler : public Component {
 public:
  Ref<UiRect> rootTransform;  // those of its own node, when left out
  Ref<BoxCollider> rootCollider;
  REFLECT(Box2dColliderScaler, (rootTransform, .optional = true), (rootCollider, .optional = true))
  void OnCreate() override;
  void LateTick() override;
};
