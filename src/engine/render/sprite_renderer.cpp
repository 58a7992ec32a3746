/*
 * Places one texture in the world and hands it to the painter in one of three modes. Local gives
 * the rectangle around the pivot and Place its transform; Draw and Bounds share both, so they
 * agree on where the picture is.
 */
#include "engine/render/sprite_renderer.h"

#include "engine/render/painter.h"
#include "engine/scene/node.h"

template struct Registered<SpriteRenderer>;

Rect SpriteRenderer::Local() const {
  const Vec2 own = texture ? texture->Size() : Vec2{};
  // Each axis falls back to the texture's size separately.
  const Vec2 shown{size.x > 0 ? size.x : own.x, size.y > 0 ? size.y : own.y};
  const Vec2 corner0 = -(shown * pivot);
  return {corner0, corner0 + shown};
}
Affine SpriteRenderer::Place() const {
  const Affine place = Affine::Of(GetNode().WorldPose());
  // The mirroring happens before the node's pose, so the picture turns over about its pivot.
  return isFlipped ? place * Affine::Stretch({-1, 1}) : place;
}

void SpriteRenderer::Draw(Painter& painter) {
  if (!texture || color.a <= 0) return;
  const Rect rect = Local();
  const Affine place = Place();
  const Rect& area = texture->Area();
  switch (mode) {
    case SpriteMode::Simple:
      // Read from right to left: the area's corner goes to the origin, is stretched to the shown
      // size, then moves to the rectangle's corner.
      painter.Picture(*texture,
                      place * Affine::Move(rect.min) *
                          Affine::Stretch({rect.Width() / area.Width(), rect.Height() / area.Height()}) *
                          Affine::Move(-area.min),
                      color);
      break;
    case SpriteMode::Sliced:
      painter.Sliced(*texture, rect, place, {corner, corner}, 1, color);
      break;
    case SpriteMode::Tiled:
      painter.Tiled(*texture, rect, place, color);
      break;
  }
}
Rect SpriteRenderer::Bounds() const { return BoundsOf(Place(), Local()); }
