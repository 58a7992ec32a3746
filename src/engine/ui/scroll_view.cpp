/*
 * Keeps one rule for where the content stands: Range gives the rectangle its position may lie in,
 * and MoveTo writes that position, leaves a barred axis alone and raises scrolled on a real
 * change. A drag gathers its movement in moved_, which Animate turns into speed_ while the finger
 * is down. After the release Animate lets the speed run out and draws back what lies past an end.
 * Jumps and the wheel stop the swing first, or it would carry the content on from the new place.
 */
#include "engine/ui/scroll_view.h"

#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<ScrollView>;

Rect ScrollView::Range() const {
  const Vec2 window = Get<UiRect>()->Size(), size = content->Size();
  const Vec2 room{std::max(0.f, size.x - window.x), std::max(0.f, size.y - window.y)};
  // The content's left and upper edges may lie on the window's or beyond them.
  const Vec2 held = content->anchor.min + (content->anchor.max - content->anchor.min) * content->pivot;
  // Counted from the content's anchor, as its position is, with y up. A content 1000 high in a
  // window of 600, both anchor and pivot at the top, may stand from y 0 (its top shown) to 400
  // (its bottom shown).
  const Vec2 start{-held.x * window.x + content->pivot.x * size.x,
                   (1 - held.y) * window.y - (1 - content->pivot.y) * size.y};
  return {{start.x - room.x, start.y}, {start.x, start.y + room.y}};
}
void ScrollView::MoveTo(Vec2 position) {
  if (!isHorizontal) position.x = content->position.x;
  if (!isVertical) position.y = content->position.y;
  if (content->position == position) return;
  content->position = position;
  scrolled.Raise();
}

Vec2 ScrollView::Progress() const {
  const Rect range = Range();
  return {range.Width() > 0 ? Clamp01((range.max.x - content->position.x) / range.Width()) : 0,
          range.Height() > 0 ? Clamp01((content->position.y - range.min.y) / range.Height()) : 0};
}
void ScrollView::SetProgress(Vec2 progress) {
  const Rect range = Range();
  Stop();
  MoveTo({range.max.x - progress.x * range.Width(), range.min.y + progress.y * range.Height()});
}
void ScrollView::Reveal(const UiRect& item) {
  constexpr float kFrame = 24;  // around what has the focus
  const Rect window = Get<UiRect>()->Local(), local = item.Local().Grown(kFrame);
  const auto toWindow = [&](Vec2 p) { return GetNode().WorldPose().ToLocal(item.GetNode().WorldPose().ToWorld(p)); };
  const Rect shown{toWindow(local.min), toWindow(local.max)};
  // How far to push one axis: a window from -300 to 300 and an item from -380 to -290 give 80.
  // When the item sticks out at both ends, the lower one wins.
  const auto missing = [](float low, float high, float from, float to) {
    return low < from ? from - low : std::min(0.f, to - high);
  };
  Stop();
  MoveTo(Range().Nearest(content->position + Vec2{missing(shown.min.x, shown.max.x, window.min.x, window.max.x),
                                                  missing(shown.min.y, shown.max.y, window.min.y, window.max.y)}));
}

void ScrollView::ScrollToElement(const UiRect& item, Vec2 offsetNormalized) {
  const Rect window = Get<UiRect>()->Local();
  const Vec2 middle = GetNode().WorldPose().ToLocal(item.GetNode().WorldPose().ToWorld(item.Local().Centre()));
  const Vec2 wanted = window.Centre() + (offsetNormalized - Vec2{0.5f, 0.5f}) * (window.Size() - item.Size());
  Stop();
  MoveTo(Range().Nearest(content->position + wanted - middle));
}

void ScrollView::OnBeginDrag(Vec2) {
  isHeld_ = true;
  speed_ = moved_ = {};
}
void ScrollView::OnDrag(Vec2, Vec2 movement) {
  constexpr float kResistance = 0.35f;  // of what is pulled past its end
  const Rect range = Range();
  const Vec2 scale = GetNode().WorldPose().scale;
  Vec2 local{movement.x / scale.x, movement.y / scale.y};
  const Vec2 next = content->position + local, past = next - range.Nearest(next);
  // Only a pull farther out is slowed, 10 units to 3.5; the way back keeps its full length. An
  // axis without room to scroll doesn't give way at all.
  if (past.x * local.x > 0) local.x *= range.Width() > 0 ? kResistance : 0;
  if (past.y * local.y > 0) local.y *= range.Height() > 0 ? kResistance : 0;
  moved_ += local;
  MoveTo(content->position + local);
}
void ScrollView::OnEndDrag(Vec2) {
  isHeld_ = false;
  released.Raise();
}
void ScrollView::OnDisable() {
  // Left true, this would keep Animate from swinging or springing back once the view is enabled
  // again.
  isHeld_ = false;
  Stop();
}
void ScrollView::OnScroll(Vec2 notches) {
  constexpr float kNotch = 120;
  Stop();
  MoveTo(Range().Nearest(content->position +
                         (isVertical ? Vec2{notches.x, -notches.y} : Vec2{notches.x + notches.y, 0}) * kNotch));
}

void ScrollView::Animate(float) {
  const float dt = Clock::Main().UnscaledStep();
  if (isHeld_) {
    // Several drags may come in one step, so their sum is taken and emptied here. A finger that
    // rests brings the speed down by 40% a step, and letting go then throws nothing.
    speed_ = Lerp(speed_, std::exchange(moved_, {}) / dt, 0.4f);
    return;
  }
  const Vec2 next = content->position + speed_ * dt, allowed = Range().Nearest(next), past = next - allowed;
  // Past an end the speed dies much faster. What lies beyond shrinks too, at 60 steps a second
  // from 50 units to about 40 in one, and the last half unit is dropped.
  speed_ = speed_.Length() < 5 ? Vec2{} : speed_ * std::exp((past == Vec2{} ? -4 : -25) * dt);
  MoveTo(past.Length() < 0.5f ? allowed : allowed + past * std::exp(-14 * dt));
}
