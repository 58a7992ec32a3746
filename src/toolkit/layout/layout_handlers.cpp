/*
 * Handlers that a GUILayoutCell calls with its rectangle: one moves and scales something drawn to
 * fit, the other two resize a box collider. They keep no link to the cell, so a change shows only
 * when the cell is next repositioned.
 */
#include "toolkit/layout/layout_handlers.h"

#include "core/logging/custom_debug.h"
#include "engine/physics/collider.h"
#include "engine/render/drawable.h"
#include "engine/scene/node.h"

template struct Registered<GUIMesh>;
template struct Registered<GUICellColliderSetter>;
template struct Registered<ColliderResizer>;

namespace {
// The collider set in the field wins over the one on the component's own node. Null is logged, and
// the callers then change nothing.
BoxCollider* ColliderOf(const Component& component, const Ref<BoxCollider>& setted) {
  BoxCollider* const collider = setted ? setted.Get() : component.Get<BoxCollider>();
  if (!collider) CustomDebug::LogError("Collider not set !");
  return collider;
}
}  // namespace

void GUIMesh::RepositionForCell(const LayoutCellInfo& info) {
  const Drawable* renderer = meshRenderer ? meshRenderer.Get() : Get<Drawable>();
  if (!renderer) return;
  // Dividing by the world scale keeps the scale set below out of later fits: bounds 200 wide at
  // scale 2 give 100. While both sides are 0, each call measures again.
  if (meshSize_ == Vec2{}) {
    const Vec2 scale = renderer->GetNode().WorldPose().scale, size = renderer->Bounds().Size();
    meshSize_ = {size.x / (scale.x == 0 ? 1 : std::abs(scale.x)), size.y / (scale.y == 0 ? 1 : std::abs(scale.y))};
  }
  Vec2 position = info.AnchorPoint();
  // A top or bottom anchor decides only the height, so the node keeps its own x; left and right
  // likewise keep y.
  if (info.anchor == AnchorType::Top || info.anchor == AnchorType::Bottom) position.x = GetNode().Position().x;
  if (info.anchor == AnchorType::Left || info.anchor == AnchorType::Right) position.y = GetNode().Position().y;
  GetNode().SetPosition(position);

  if (meshSize_.x <= 0 || meshSize_.y <= 0) return;  // nothing to be seen yet
  const Vec2 cell = info.cellRect.Size(), scale{cell.x / meshSize_.x, cell.y / meshSize_.y};
  // The smaller ratio keeps the whole inside the cell: 100x50 in a cell of 300x100 gives 3 and 2,
  // so both sides take 2.
  const float smaller = std::min(scale.x, scale.y);
  GetNode().SetScale(isUniformScale ? Vec2{smaller, smaller} : scale);
}

void GUICellColliderSetter::RepositionForCell(const LayoutCellInfo& info) {
  BoxCollider* const collider = ColliderOf(*this, settedCollider);
  if (!collider) return;
  if (rePositionPlace) collider->offset = rePositionPlace->GetNode().WorldPosition() - GetNode().WorldPosition();
  // The other cell's rectangle is the one it last received, so that cell has to be laid out before
  // this one for its current size to count.
  collider->SetSize((rePositionPlace ? rePositionPlace->ReceivedRect() : info.cellRect).Size() * sizeMultiplier);
}
void ColliderResizer::RepositionForCell(const LayoutCellInfo& info) {
  if (BoxCollider* const collider = ColliderOf(*this, settedCollider))
    collider->SetSize(info.cellRect.Size() * Vec2{xCoof, yCoof});
}
