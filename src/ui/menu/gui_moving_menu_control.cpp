/*
 * Sets a menu cell's width and plays its background tweens forward or back, gradually or in one
 * step, as the cell becomes visible or not.
 */
#include "ui/menu/gui_moving_menu_control.h"

void GUIMovingMenuControl::OnEnable() {
  Listen(iconButton->clicked, [this] { IconButton_OnClick(); });
}
void GUIMovingMenuControl::Initialize(float size, float, bool isVisible) {
  RectTransform().size.x = size;
  // MarkVisible is virtual: for a GUIUpgradeControl this also updates the tutorial hand, during
  // Initialize.
  MarkVisible(isVisible, true);
}
void GUIMovingMenuControl::MarkVisible(bool isVisible, bool isImmediately) {
  isVisible_ = isVisible;
  Play(backgroundAnimation, isVisible, isImmediately);
}
void GUIMovingMenuControl::Play(const Animation& animation, bool forward, bool isImmediately) {
  for (const auto& tween : animation) {
    if (isImmediately && forward)
      tween->SetEndStateImmediately();
    else if (isImmediately)
      tween->SetBeginStateImmediately();
    else if (forward)
      tween->SetEndState();
    else
      tween->SetBeginState();
  }
}
