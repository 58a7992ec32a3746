#include "gameplay/posters/billboard_fall_animator.h"

#include "engine/scene/node.h"

template struct Registered<BillboardFallAnimator>;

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
  const auto height = [this] { return GetNode().Position().y; };
  const auto setHeight = [this](float y) { GetNode().SetPosition({GetNode().Position().x, y}); };
  const auto scale = [this] { return GetNode().Scale(); };
  const auto setScale = [this](Vec2 s) { GetNode().SetScale(s); };
  sequence_.Kill();
  GetNode().SetScale({});
  sequence_ = Sequence(*this);
  sequence_.AppendInterval(delay)
      .AppendCallback([this] { GetNode().SetScale(initialScale_); })
      .Append(Tween::To<float>(height, setHeight, endPosition.y, duration, Ease::quartIn))
      .Append(Tween::To<Vec2>(scale, setScale, initialScale_ * Vec2{1.05f, 0.95f}, kSquash, Ease::quintOut))
      .Append(Tween::To<Vec2>(scale, setScale, initialScale_, kSquash, Ease::quintIn))
      .SetUnscaled()
      .Play();
}
