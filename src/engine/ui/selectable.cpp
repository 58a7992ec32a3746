/*
 * Turns press, focus and refusal into a passing look: the pointer calls set flags, and Animate
 * eases depth_ and shake_ by unscaled time and writes the UiRect's drawOffset and drawScale. The
 * node itself stays where it is.
 */
#include "engine/ui/selectable.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"
#include "engine/ui/focus_frame.h"
#include "engine/ui/ui_rect.h"

void Selectable::SetInteractable(bool on) {
  if (std::exchange(isInteractable, on) != on) InteractableChanged();
}
void Selectable::OnEnable() {
  // Called even without a change, so that a derived class can set its look from the start.
  InteractableChanged();
  isDown_ = false;
  depth_ = shake_ = 0;
}
void Selectable::Shake() { shake_ = 1; }
void Selectable::OnPointerDown(Vec2) {
  isDown_ = true;
  pressed.Raise(*this);
}
void Selectable::OnPointerUp(Vec2) { isDown_ = false; }

void Selectable::Animate(float) {
  constexpr float kSeconds = 0.06f, kSink = 6, kShrink = 0.04f;
  constexpr float kShakeSeconds = 0.3f, kShakes = 3, kShakeWidth = 10;
  const auto& clock = Clock::Main();
  const float step = clock.UnscaledStep() / kSeconds;
  depth_ = Clamp01(depth_ + (isDown_ && isInteractable ? step : -step));
  shake_ = std::max(0.f, shake_ - clock.UnscaledStep() / kShakeSeconds);
  if (auto* rect = Get<UiRect>()) {
    const bool isFocusShown = hasFocus_ && Pointer::isFocusShown;
    if (isFocusShown && !Get<FocusFrame>()) GetNode().Add<FocusFrame>();
    const float breath = isFocusShown ? 0.03f * (1 + std::sin(static_cast<float>(clock.UnscaledNow()) * 6)) : 0;
    // shake_ falls from 1 to 0 through three whole swings, so the sideways offset begins and ends
    // at 0.
    rect->drawOffset = {kShakeWidth * std::sin(shake_ * kShakes * 360 / kDegrees), -kSink * depth_};
    rect->drawScale = 1 - kShrink * depth_ + breath;
  }
}
