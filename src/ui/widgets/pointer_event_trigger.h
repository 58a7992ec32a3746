#pragma once
#include "engine/ui/pointer.h"

// Tells of taps on an area that is no button.
class PointerEventTrigger : public Component, public PointerTarget {
 public:
  Event<> PointerClick, PointerDown, PointerUp;
  REFLECT(PointerEventTrigger)
  void OnPointerDown(Vec2) override { PointerDown.Raise(); }
  void OnPointerUp(Vec2) override { PointerUp.Raise(); }
  void OnClick() override { PointerClick.Raise(); }
};
