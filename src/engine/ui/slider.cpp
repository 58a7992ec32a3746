/*
 * Brings pointer, drag and arrow keys together in Choose, which raises changed, while SetValue
 * clamps and shows the value silently.
 */
#include "engine/ui/slider.h"

#include "engine/scene/node.h"

template struct Registered<Slider>;

void Slider::SetValue(float newValue) {
  value = Clamp01(newValue);
  if (filled) filled->fillAmount = value;
  if (knob) knob->position.x = (value - 0.5f) * Get<UiRect>()->Size().x;
}
// Replaces the base's handling, so a slider neither sinks nor raises pressed.
void Slider::OnPointerDown(Vec2 point) {
  if (isInteractable) ChooseAt(point);
}
bool Slider::OnKey(const KeyEvent& event) {
  constexpr float kStep = 0.1f;
  if (event.key != Key::Left && event.key != Key::Right) return false;
  Choose(value + (event.key == Key::Right ? kStep : -kStep));
  return true;
}
void Slider::ChooseAt(Vec2 point) {
  const Rect rect = Get<UiRect>()->Local();
  Choose((GetNode().WorldPose().ToLocal(point).x - rect.min.x) / rect.Width());
}
void Slider::Choose(float newValue) {
  const float before = value;
  SetValue(newValue);
  // Compared after clamping: pushing on at an end raises nothing.
  if (value != before) changed.Raise(value);
}
