#pragma once
#include "engine/ui/pointer.h"

// The base of what can be pressed: it sinks and shrinks under the finger, and breathes in a frame
// while the keyboard is on it. What can't be used shakes its head at a tap.
class Selectable : public Component, public PointerTarget {
 public:
  REFLECT(Selectable, isInteractable)
  bool IsInteractable() const { return isInteractable; }
  void SetInteractable(bool on);
  void Shake();                              // for what is refused, like too few coins
  static inline Event<Selectable&> pressed;  // any of them, for sounds

  void OnPointerDown(Vec2 point) override;
  void OnPointerUp(Vec2 point) override;
  bool TakesFocus() const override { return isInteractable; }
  void OnFocusChanged(bool hasFocus) override { hasFocus_ = hasFocus; }
  void OnEnable() override;
  void Animate(float dt) override;

 protected:
  virtual void InteractableChanged() {}
  bool isInteractable = true;

 private:
  bool isDown_ = false, hasFocus_ = false;
  float depth_ = 0;  // 1: fully pressed
  float shake_ = 0;  // 1: just begun
};
