#pragma once
#include "engine/ui/pointer.h"
#include "engine/ui/ui_rect.h"

// Moves a larger content behind its own rectangle (which usually carries a Mask): by dragging, with a
// swing that runs out and ends that give way a little, and by the wheel.
class ScrollView : public Component, public PointerTarget {
 public:
  Ref<UiRect> content;
  bool isHorizontal = false, isVertical = true;
  REFLECT(ScrollView, content, isHorizontal, isVertical)
  Event<> scrolled;
  Event<> released;  // the player's finger has let go after a drag

  // 0 at the left or top end, 1 at the right or bottom end.
  Vec2 Progress() const;
  void SetProgress(Vec2 progress);  // also stops it
  void Reveal(const UiRect& item);  // as far as needed to see it whole
  // Brings it to a place in the window, as near as the ends allow: (0, 0) is the lower left corner, (1, 1) the upper
  // right one.
  void ScrollToElement(const UiRect& item, Vec2 offsetNormalized = {0.5f, 0.5f});
  void Stop() { speed_ = {}; }

  bool TakesTaps() const override { return false; }
  bool TakesDrags() const override { return true; }
  void OnTouch() override { Stop(); }
  void OnBeginDrag(Vec2) override;
  void OnDrag(Vec2 point, Vec2 movement) override;
  void OnEndDrag(Vec2) override;
  void OnScroll(Vec2 notches) override;
  void OnDisable() override;
  void Animate(float dt) override;

 private:
  Rect Range() const;  // where the content may stand
  void MoveTo(Vec2 position);
  bool isHeld_ = false;
  Vec2 speed_, moved_;  // units a second; since the last step
};
