#pragma once
#include "engine/math/affine.h"
#include "engine/render/texture.h"
#include "engine/ui/ui_element.h"

// How a picture fills its rectangle. Sliced: its corners keep their size. Banded: only its ends do,
// for ribbons.
ENUM(ImageMode, Simple, Sliced, Banded, Tiled)
ENUM(FillDirection, None, Right, Left, Up, Down)

class Image : public UiElement {
 public:
  Asset<Texture> texture;
  ImageMode mode = ImageMode::Simple;
  float corner = 0;       // units of the drawing that must not stretch
  float cornerScale = 1;  // and how large they are shown
  FillDirection fill = FillDirection::None;
  float fillAmount = 1;  // shows only this share, growing in that direction
  bool preserveAspect = false;
  REFLECT(Image, (texture, .optional = true), mode, corner, cornerScale, fill, (fillAmount, .min = 0, .max = 1),
          preserveAspect)

  void Draw(Painter& painter) override;

 private:
  Rect Share(Rect rect, float amount) const;
  float CornerScale(const Rect& rect) const;
  void DrawWhole(Painter& painter, const Rect& rect, const Affine& place) const;
};
