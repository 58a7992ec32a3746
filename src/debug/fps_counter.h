#pragma once
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "engine/ui/ui_rect.h"

// Frames a second, now and on average. Held for a moment it comes loose and can be dragged; it stays where it is left.
class FpsCounter : public Component, public PointerTarget {
 public:
  REFLECT(FpsCounter, text)
  void SetShown(bool isShown);

  bool TakesDrags() const override { return true; }
  void OnPointerDown(Vec2 point) override;
  void OnPointerUp(Vec2) override { LetGo(); }
  void OnDrag(Vec2 point, Vec2 movement) override;
  void OnEndDrag(Vec2) override { LetGo(); }
  void OnCreate() override;
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  static constexpr float HoldDelay = 0.5f, HoldScale = 2, CancelMovementThreshold = 10;
  void LetGo();

  Ref<Label> text;
  bool isHeld_ = false, isDragging_ = false;
  float heldFor_ = 0;
  Vec2 moved_;
  int frames_ = 0;
  double since_ = 0, average_ = 0;
};
