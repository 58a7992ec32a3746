#include "engine/render/sprite_renderer.h"

#include "engine/render/painter.h"
#include "engine/scene/node.h"

template struct Registered<SpriteRenderer>;

Affine SpriteRenderer::Place() const {
  const Rect& area = texture->Area();
  const Vec2 scale{size.x > 0 ? size.x / area.Width() : 1, size.y > 0 ? size.y / area.Height() : 1};
  return Affine::Of(GetNode().WorldPose()) * Affine::Stretch(scale) * Affine::Move(-(area.min + area.Size() * pivot));
}
void SpriteRenderer::Draw(Painter& painter) {
  if (texture) painter.Picture(*texture, Place(), color);
}
Rect SpriteRenderer::Bounds() const {
  if (!texture) return {GetNode().WorldPosition(), GetNode().WorldPosition()};
  const Affine place = Place();
  const Rect& area = texture->Area();
  const Vec2 corner = place * area.min;
  return Rect{corner, corner}
      .Including(place * area.max)
      .Including(place * Vec2{area.min.x, area.max.y})
      .Including(place * Vec2{area.max.x, area.min.y});
}
