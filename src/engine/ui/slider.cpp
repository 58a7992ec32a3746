#include "engine/ui/slider.h"

#include "engine/scene/node.h"

template struct Registered<Slider>;

void Slider::SetValue(float newValue) {
  value = Clamp01(newValue);
  if (filled) filled->fillAmount = value;
  if (knob) knob->position.x = (value - 0.5f) * Get<UiRect>()->Size().x;
}
void Slider::OnPointerDown(Vec2 point) {
  if (isInteractable) Choose(point);
}
void Slider::Choose(Vec2 point) {
  const Rect rect = Get<UiRect>()->Local();
  SetValue((GetNode().WorldPose().ToLocal(point).x - rect.min.x) / rect.Width());
  changed.Raise(value);
}
