/*
 * Measures the frame rate over spans of half a second and lets the counter be dragged after a
 * hold. A press starts the hold, Tick loosens the counter once it has lasted long enough, and
 * OnDrag moves it from then on. LetGo ends both hold and drag and saves the place for the next
 * OnCreate.
 */
#include "debug/fps_counter.h"

#include "core/prefs/custom_prefs.h"
#include "engine/scene/node.h"
#include "engine/time/clock.h"

template struct Registered<FpsCounter>;

namespace {
constexpr auto kPaddingX = "fpsCounter.Padding.X", kPaddingY = "fpsCounter.Padding.Y";
constexpr float kAverageWeight = 0.1f;
int Whole(float value) { return static_cast<int>(std::nearbyint(value)); }
}  // namespace

void FpsCounter::OnCreate() {
  Get<UiRect>()->position = {static_cast<float>(CustomPrefs::GetInt(kPaddingX, 100)),
                             -static_cast<float>(CustomPrefs::GetInt(kPaddingY, 5))};
}
void FpsCounter::SetShown(bool isShown) { GetNode().SetActive(isShown); }

void FpsCounter::OnEnable() {
  // Starts afresh, so the time spent hidden does not count as one slow span.
  frames_ = 0;
  average_ = 0;
  since_ = Clock::Main().RealNow();
}
void FpsCounter::Tick(float) {
  ++frames_;
  const double now = Clock::Main().RealNow(), passed = now - since_;
  if (passed >= 0.5) {
    const double current = frames_ / passed;
    // Zero means no average yet. After 60, a span at 50 gives 60 + (50 - 60) * 0.1 = 59.
    average_ = average_ > 0 ? average_ + (current - average_) * kAverageWeight : current;
    text->SetText(fmt::format("{:.0f}  ({:.0f})", current, average_));
    frames_ = 0;
    since_ = now;
  }
  if (!isHeld_ || isDragging_) return;
  heldFor_ += Clock::Main().UnscaledStep();
  if (heldFor_ < HoldDelay) return;
  isDragging_ = true;
  GetNode().SetScale({HoldScale, HoldScale});
}

void FpsCounter::OnPointerDown(Vec2) {
  isHeld_ = true;
  heldFor_ = 0;
  moved_ = {};
}
void FpsCounter::OnDrag(Vec2, Vec2 movement) {
  if (!isDragging_) {
    moved_ += movement;
    // Moving too far before the delay is over gives up the hold, so a swipe does not loosen the
    // counter.
    if (moved_.Length() > CancelMovementThreshold) LetGo();
    return;
  }
  auto& rect = *Get<UiRect>();
  const auto* parent = GetNode().Parent()->Get<UiRect>();
  rect.position += movement;
  if (!parent) return;
  const Vec2 room = parent->Size() - rect.Size();
  // In a parent of 800 by 600, a counter of 100 by 50 may go from 0 to 700 and from -550 to 0. The
  // inner max keeps the bounds in order when the counter is larger than its parent.
  rect.position = {std::clamp(rect.position.x, 0.f, std::max(0.f, room.x)),
                   std::clamp(rect.position.y, -std::max(0.f, room.y), 0.f)};
}
void FpsCounter::LetGo() {
  // Both the pointer's release and the end of a drag lead here; the second finds nothing held.
  if (!isHeld_) return;
  isHeld_ = isDragging_ = false;
  GetNode().SetScale({1, 1});
  const Vec2 place = Get<UiRect>()->position;
  CustomPrefs::SetInt(kPaddingX, Whole(place.x));
  CustomPrefs::SetInt(kPaddingY, Whole(-place.y));
}
