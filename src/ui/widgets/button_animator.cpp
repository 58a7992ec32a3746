/*
 * Scales a picture by a curve in a loop, from enabling to disabling.
 */
#include "ui/widgets/button_animator.h"

#include "engine/scene/node.h"

template struct Registered<ButtonAnimator>;

void ButtonAnimator::OnEnable() {
  _tween = Sequence(*this);
  _tween
      .Append(
          {_idleAnimation.Duration,
           [this](float t) { _animatableTransform->SetScale(_idleAnimation.Scale * _idleAnimation.ScaleCurve(t)); }})
      .SetLoops(Sequence::kForever)
      .SetUnscaled()
      .Play();
}
// The loop has no end of its own, so it is stopped here.
void ButtonAnimator::OnDisable() { _tween.Kill(); }
