#pragma once
#include "engine/math/color.h"
#include "engine/render/drawable.h"
#include "engine/ui/ui_rect.h"

// The base of what a canvas shows in a rectangle.
class UiElement : public Drawable {
 public:
  Color color;
  bool isRaycastTarget = true;  // stops taps
  REFLECT(UiElement, color, isRaycastTarget)

  Rect Bounds() const override { return {}; }  // only canvases draw it

 protected:
  UiRect& GetRect() const;
};
