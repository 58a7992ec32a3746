#pragma once
#include "engine/math/affine.h"
#include "engine/math/color.h"
#include "engine/render/drawable.h"
#include "engine/render/texture.h"

// How a picture fills its size. Sliced: its corners don't stretch. Tiled: it is repeated.
ENUM(SpriteMode, Simple, Sliced, Tiled)

// One picture in the world. Its node's position lies on the pivot: (0, 0) is the picture's lower
// left corner, (1, 1) the upper right one.
class SpriteRenderer : public Drawable {
 public:
  Asset<Texture> texture;
  Color color;
  Vec2 pivot{0.5f, 0.5f};
  Vec2 size;               // 0: the picture's own
  bool isFlipped = false;  // looks right instead of left
  SpriteMode mode = SpriteMode::Simple;
  float corner = 0;  // of a sliced one, in units of the drawing
  REFLECT(SpriteRenderer, (texture, .optional = true), color, pivot, size, isFlipped, mode, corner)

  void Draw(Painter& painter) override;
  Rect Bounds() const override;

 private:
  Rect Local() const;    // around the pivot
  Affine Place() const;  // of Local
};
