#include "engine/ui/selectable.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_rect.h"

void Selectable::SetInteractable(bool on) {
  if (std::exchange(isInteractable, on) != on) InteractableChanged();
}
void Selectable::OnEnable() {
  InteractableChanged();
  isDown_ = false;
  depth_ = 0;
}
void Selectable::OnPointerDown(Vec2) {
  isDown_ = true;
  pressed.Raise(*this);
}
void Selectable::OnPointerUp(Vec2) { isDown_ = false; }

void Selectable::Animate(float) {
  constexpr float kSeconds = 0.06f, kSink = 6, kShrink = 0.04f;
  const auto& clock = Clock::Main();
  const float step = clock.UnscaledStep() / kSeconds;
  depth_ = Clamp01(depth_ + (isDown_ && isInteractable ? step : -step));
  if (auto* rect = Get<UiRect>()) {
    const float breath = hasFocus_ ? 0.03f * (1 + std::sin(static_cast<float>(clock.UnscaledNow()) * 6)) : 0;
    rect->drawOffset = {0, -kSink * depth_};
    rect->drawScale = 1 - kShrink * depth_ + breath;
  }
}
