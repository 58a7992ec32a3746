#pragma once
#include "core/gui/tweener.h"

// Covers the whole window for a moment, so that one screen can give way to another unseen.
class SwitchPlane : public Component {
 public:
  REFLECT(SwitchPlane, scaleDuration, coverAnimation)
  void OnCreate() override { coverAnimation->duration = scaleDuration; }
  void ShowSwitchPlane(std::function<void()> onSwitchPlaneScaleFinish);

 private:
  float scaleDuration = 0.5f;
  Ref<Tweener> coverAnimation;
};
