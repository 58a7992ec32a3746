#pragma once
#include "engine/scene/component.h"

// Makes its node, as a whole, small enough for a window narrower than 4:3, for which panels are drawn.
class NarrowWindowFitter : public Component {
 public:
  REFLECT(NarrowWindowFitter)
  static float Scale();
  void OnEnable() override { Fit(); }
  void LateTick() override { Fit(); }

 private:
  void Fit();
};
