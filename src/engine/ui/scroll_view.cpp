#include "engine/ui/scroll_view.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<ScrollView>;

Rect ScrollView::Range() const {
  const Vec2 window = Get<UiRect>()->Size(), size = content->Size();
  const Vec2 room{std::max(0.f, size.x - window.x), std::max(0.f, size.y - window.y)};
  // The content's left and upper edges may lie on the window's or beyond them.
  const Vec2 held = content->anchor.min + (content->anchor.max - content->anchor.min) * content->pivot;
  const Vec2 start{-held.x * window.x + content->pivot.x * size.x,
                   (1 - held.y) * window.y - (1 - content->pivot.y) * size.y};
  return {{start.x - room.x, start.y}, {start.x, start.y + room.y}};
}
void ScrollView::MoveTo(Vec2 position) {
  const Rect range = Range();
  if (isHorizontal) content->position.x = std::clamp(position.x, range.min.x, range.max.x);
  if (isVertical) content->position.y = std::clamp(position.y, range.min.y, range.max.y);
  scrolled.Raise();
}

Vec2 ScrollView::Progress() const {
  const Rect range = Range();
  return {range.Width() > 0 ? (range.max.x - content->position.x) / range.Width() : 0,
          range.Height() > 0 ? (content->position.y - range.min.y) / range.Height() : 0};
}
void ScrollView::SetProgress(Vec2 progress) {
  const Rect range = Range();
  speed_ = {};
  MoveTo({range.max.x - progress.x * range.Width(), range.min.y + progress.y * range.Height()});
}

void ScrollView::OnBeginDrag(Vec2) {
  isHeld_ = true;
  speed_ = moved_ = {};
}
void ScrollView::OnDrag(Vec2, Vec2 movement) {
  const Vec2 scale = GetNode().WorldPose().scale;
  const Vec2 local{movement.x / scale.x, movement.y / scale.y};
  moved_ += local;
  MoveTo(content->position + local);
}
void ScrollView::OnScroll(Vec2 notches) {
  constexpr float kNotch = 120;
  MoveTo(content->position + (isVertical ? Vec2{notches.x, -notches.y} : Vec2{notches.x + notches.y, 0}) * kNotch);
}

void ScrollView::Animate(float) {
  const float dt = Clock::Main().UnscaledStep();
  if (isHeld_) {
    speed_ = Lerp(speed_, std::exchange(moved_, {}) / dt, 0.4f);
    return;
  }
  if (speed_.Length() < 5) return;
  MoveTo(content->position + speed_ * dt);
  speed_ *= std::exp(-4 * dt);
}
