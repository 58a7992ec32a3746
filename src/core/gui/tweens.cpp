/*
 * Turns a tween's eased factor into something visible: scale, angle, position, size, opacity or
 * colour. Tweener calls TweenUpdateRuntime for each sample. TweenPosition adds steps to the
 * present value, while the others write theirs outright.
 */
#include "core/gui/tweens.h"

#include "core/gui/narrow_window_fitter.h"
#include "engine/animation/skeleton_animation.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_element.h"

template struct Registered<TweenScale>;
template struct Registered<TweenRotation>;
template struct Registered<TweenPosition>;
template struct Registered<TweenSize>;
template struct Registered<TweenAppear>;
template struct Registered<TweenColor>;

void TweenScale::TweenUpdateRuntime(float factor, bool) {
  (target ? *target : GetNode()).SetScale(Lerp(beginScale, endScale, factor));
}
void TweenRotation::TweenUpdateRuntime(float factor, bool) {
  (target ? *target : GetNode()).SetAngle(Lerp(beginRotation, endRotation, factor));
}
void TweenPosition::TweenUpdateRuntime(float factor, bool) {
  // Only the change since the last sample is added, so the layout's own position survives. From
  // (0, 200) to (0, 0), the first sample at 0 adds 200 and one at 0.25 then adds -50.
  const Vec2 offset = Lerp(beginPosition, endPosition, factor), step = offset - std::exchange(offset_, offset);
  if (auto* rect = Get<UiRect>()) {
    rect->position += step;
    rect->Place();
    return;
  }
  GetNode().SetPosition(GetNode().Position() + step);
}

void TweenAppear::TweenUpdateRuntime(float factor, bool) {
  constexpr float kSmallest = 0.85f;
  // The fitter's scale is multiplied in because this tween overwrites the node's scale. At factor
  // 0.5 in a window of scale 0.8 it is 0.925 * 0.8 = 0.74.
  const float scale = Lerp(kSmallest, 1.f, factor) * NarrowWindowFitter::Scale();
  GetNode().SetScale({scale, scale});
  // For a backdrop under this node the inverse cancels the node's scale.
  if (backdrop) backdrop->SetScale({1 / scale, 1 / scale});
  auto* group = Get<CanvasGroup>();
  (group ? *group : GetNode().Add<CanvasGroup>()).alpha = factor;
}

void TweenSize::TweenUpdateRuntime(float factor, bool) { Get<UiRect>()->size = Lerp(beginSize, endSize, factor); }

void TweenColor::TweenUpdateRuntime(float factor, bool) {
  const Node& node = target ? *target : GetNode();
  const Color wanted = Lerp(beginColor, endColor, Clamp01(factor));
  const auto masked = [&](Color old) {
    return Color{useChanelMask.r ? wanted.r : old.r, useChanelMask.g ? wanted.g : old.g,
                 useChanelMask.b ? wanted.b : old.b, useChanelMask.a ? wanted.a : old.a};
  };
  // The first match wins and the rest stay untouched, so a component with its own colour handling
  // comes before the plain ones. A group takes the alpha alone.
  if (auto* holder = node.Get<ITweenColor>())
    holder->SetColor(masked(holder->GetColor()));
  else if (auto* group = node.Get<CanvasGroup>())
    group->alpha = useChanelMask.a ? wanted.a : group->alpha;
  else if (auto* sprite = node.Get<SpriteRenderer>())
    sprite->color = masked(sprite->color);
  else if (auto* skeleton = node.Get<SkeletonAnimation>())
    skeleton->color = masked(skeleton->color);
  else if (auto* element = node.Get<UiElement>())
    element->color = masked(element->color);
  else
    return;
  // Reached only if something held a colour.
  OnColorChanged.Raise();
}
