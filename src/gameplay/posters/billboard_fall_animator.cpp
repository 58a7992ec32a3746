/*
 * Plays a billboard's fall as one tween sequence: hidden at zero scale during the delay, then down
 * to the end height, a short squash and back.
 */
#include "gameplay/posters/billboard_fall_animator.h"

#include "engine/scene/node.h"

template struct Registered<BillboardFallAnimator>;

// Read once here, because PlayFallAnimation sets the scale to zero and needs this value to restore
// it.
void BillboardFallAnimator::OnCreate() { initialScale_ = GetNode().Scale(); }

void BillboardFallAnimator::Play(Vec2 from, Vec2 to, float delayBefore, float fallDuration) {
  startPosition = from;
  endPosition = to;
  delay = delayBefore;
  duration = fallDuration;
  GetNode().SetPosition(from);
  PlayFallAnimation();
}

void BillboardFallAnimator::PlayFallAnimation() {
  constexpr double kSquash = 0.1;
  const Ref<Node> node = &GetNode();
  // An earlier fall would otherwise go on moving the same node.
  sequence_.Kill();
  GetNode().SetScale({});
  sequence_ = Sequence(*this);
  sequence_.AppendInterval(delay)
      .AppendCallback([this] { GetNode().SetScale(initialScale_); })
      .Append(Tween::ToHeight(node, endPosition.y, duration, Ease::quartIn))
      .Append(Tween::ToScale(node, initialScale_ * Vec2{1.05f, 0.95f}, kSquash, Ease::quintOut))
      .Append(Tween::ToScale(node, initialScale_, kSquash, Ease::quintIn))
      .SetUnscaled()
      .Play();
}
