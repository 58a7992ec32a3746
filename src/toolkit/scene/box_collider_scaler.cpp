/*
 * Copies the centre and size of a UI rectangle to a box collider in each LateTick. References left
 * empty are looked up once in OnCreate; if either is still missing, nothing happens.
 */
#include "toolkit/scene/box_collider_scaler.h"

#include "engine/scene/node.h"

template struct Registered<Box2dColliderScaler>;

void Box2dColliderScaler::OnCreate() {
  if (!rootTransform) rootTransform = Get<UiRect>();
  if (!rootCollider) rootCollider = Get<BoxCollider>();
}
void Box2dColliderScaler::LateTick() {
  if (!rootTransform || !rootCollider) return;
  const Rect rect = rootTransform->Local();
  // Leaves the collider untouched while nothing has changed.
  if (rect.Size() == rootCollider->Size() && rect.Centre() == rootCollider->offset) return;
  rootCollider->offset = rect.Centre();
  rootCollider->SetSize(rect.Size());
}
