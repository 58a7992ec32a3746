#pragma once
#include "engine/animation/sequence.h"
#include "engine/ui/selectable.h"

// Keeps a button alive while nobody touches it: its picture breathes by a curve, over and over.
class ButtonAnimator : public Component {
 public:
  struct AnimationSettings {
    Vec2 Scale{1, 1};
    float Duration = 1;
    Curve ScaleCurve = Curve::Line(0, 1, 1, 1);
    REFLECT(AnimationSettings, Scale, Duration, ScaleCurve)
  };
  REFLECT(ButtonAnimator, _animatableTransform, _idleAnimation)
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<Node> _animatableTransform;
  AnimationSettings _idleAnimation;
  Sequence _tween;
};
