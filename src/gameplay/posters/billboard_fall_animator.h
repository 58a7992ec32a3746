#pragma once
#include "engine/animation/sequence.h"
#include "engine/scene/component.h"

// Drops a billboard into its place, where it gives a little.
class BillboardFallAnimator : public Component {
 public:
  REFLECT(BillboardFallAnimator, delay, duration, startPosition, endPosition)
  void Play(Vec2 from, Vec2 to, float delayBefore, float fallDuration);
  void PlayFallAnimation();
  void OnCreate() override;

 private:
  float delay = 0, duration = 0.25f;
  Vec2 startPosition, endPosition;  // of the latter only the height counts
  Vec2 initialScale_;
  Sequence sequence_;
};
