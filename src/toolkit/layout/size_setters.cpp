/*
 * Runs a setter's sizing step once and hands the arithmetic to SizeHelper. Init marks the setter
 * as started before it calls the virtual UpdateSize, so later calls return at once; ForceInit
 * skips that test and never destroys the setter.
 */
#include "toolkit/layout/size_setters.h"

#include "engine/physics/collider.h"
#include "engine/scene/node.h"

template struct Registered<PositionSetter>;
template struct Registered<ScaleSetter>;
template struct Registered<ColliderSetter>;
template struct Registered<MaskSetter>;

void SizeSetter::Init() {
  if (std::exchange(start_, true)) return;
  UpdateSize();
  if (destroyAfterInit) Destroy();
}
void SizeSetter::ForceInit() {
  start_ = true;
  UpdateSize();
}

void PositionSetter::UpdateSize() {
  SizeHelper::RecalculatePosition(GetNode(), positionFactorType, roundFloatPreference);
}
void ScaleSetter::UpdateSize() { SizeHelper::RecalculateScale(GetNode(), scaleFactorType, roundFloatPreference); }
void ColliderSetter::UpdateSize() {
  if (auto* collider = Get<BoxCollider>())
    SizeHelper::RecalculateCollider(*collider, colliderFactorType, colliderFitType, roundFloatPreference);
  // The position is recalculated even when the node has no box collider.
  SizeHelper::RecalculatePosition(GetNode(), positionFactorType, roundFloatPreference);
}
