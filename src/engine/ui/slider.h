#pragma once
#include "engine/ui/image.h"
#include "engine/ui/selectable.h"

// A value from 0 to 1 along its rectangle, shown by a filled image and a knob, either of them optional.
class Slider : public Selectable {
 public:
  Event<float> changed;  // by the player
  REFLECT(Slider, value, (filled, .optional = true), (knob, .optional = true))

  float Value() const { return value; }
  void SetValue(float newValue);  // without the event

  bool TakesDrags() const override { return isInteractable; }
  void OnPointerDown(Vec2 point) override;
  void OnDrag(Vec2 point, Vec2) override { ChooseAt(point); }
  bool OnKey(const KeyEvent& event) override;  // left and right
  void OnStart() override { SetValue(value); }

 private:
  void Choose(float newValue);
  void ChooseAt(Vec2 point);
  float value = 0;
  Ref<Image> filled;
  Ref<UiRect> knob;
};
