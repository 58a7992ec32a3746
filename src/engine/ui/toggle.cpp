/*
 * Keeps the state apart from its look: isOn changes at once, and Animate lets at_ follow in 0.12
 * seconds while Show draws it.
 */
#include "engine/ui/toggle.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<Toggle>;

void Toggle::SetOn(bool on) {
  isOn = on;
  at_ = on ? 1.f : 0.f;
  Show();
}
void Toggle::OnClick() {
  if (!isInteractable) return;
  isOn = !isOn;
  changed.Raise(isOn);
}
void Toggle::Animate(float dt) {
  Selectable::Animate(dt);
  constexpr float kSeconds = 0.12f;
  const float target = isOn ? 1.f : 0.f, step = Clock::Main().UnscaledStep() / kSeconds;
  if (at_ == target) return;
  at_ = at_ < target ? std::min(target, at_ + step) : std::max(target, at_ - step);
  Show();
}
void Toggle::Show() {
  const bool looksOn = at_ > 0.5f;
  track->texture = looksOn ? trackOn : trackOff;
  knob->texture = looksOn ? knobOn : knobOff;
  auto* rect = knob->Get<UiRect>();
  const float scale = rect->Size().x / knob->texture->Size().x;
  // The picture's own pivot is taken off, so the change of face makes no jump: with pivots 20 and
  // 60 the offset halfway turns from 20 to -20, and it is 0 at both ends.
  rect->position.x = (Lerp(knobOff->Pivot().x, knobOn->Pivot().x, at_) - knob->texture->Pivot().x) * scale;
}
