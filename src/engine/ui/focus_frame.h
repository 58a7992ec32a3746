#pragma once
#include "engine/render/texture.h"
#include "engine/ui/ui_element.h"

// Frames a Selectable while the keyboard is on it.
class FocusFrame : public UiElement {
 public:
  REFLECT(FocusFrame)
  FocusFrame() { isRaycastTarget = false; }
  void Draw(Painter& painter) override;

 private:
  Asset<Texture> frame_{"art/screens/focus-frame.svg"};
};
