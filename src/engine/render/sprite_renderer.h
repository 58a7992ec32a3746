#pragma once
#include "engine/math/affine.h"
#include "engine/math/color.h"
#include "engine/render/drawable.h"
#include "engine/render/texture.h"

// One picture in the world. Its node's position lies on the pivot: (0, 0) is the picture's lower
// left corner, (1, 1) the upper right one.
class SpriteRenderer : public Drawable {
 public:
  Asset<Texture> texture;
  Color color;
  Vec2 pivot{0.5f, 0.5f};
  Vec2 size;  // 0: the picture's own
  REFLECT(SpriteRenderer, (texture, .optional = true), color, pivot, size)

  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 private:
  Affine Place() const;
};
