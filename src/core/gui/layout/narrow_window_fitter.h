#pragma once
#include "engine/scene/component.h"

// Makes its node, as a whole, small enough for a window narrower than 4:3, for which panels are drawn.
// With `drop` it also stands lower there, below what the upper corners hold.
class NarrowWindowFitter : public Component {
 public:
  REFLECT(NarrowWindowFitter, drop)
  static float Scale();
  void OnEnable() override { Fit(); }
  void LateTick() override { Fit(); }

 private:
  void Fit();
  float drop = 0, dropped_ = 0;
};
