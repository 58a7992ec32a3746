#pragma once
#include "engine/math/vec2.h"
#include "engine/scene/component.h"

// Makes its node, as a whole, small enough for a window narrower than 4:3, for which panels are drawn.
class NarrowWindowFitter : public Component {
 public:
  REFLECT(NarrowWindowFitter, drop, isNearerToAnchor, squareShift, beside)
  static float Scale();
  static bool IsSquare();  // nearly: there is no room above things either
  void OnEnable() override { Fit(); }
  void LateTick() override { Fit(); }

 private:
  void Fit();
  float ScaleBeside() const;
  float drop = 0;                 // lower there by this, below what the upper corners hold
  bool isNearerToAnchor = false;  // several nodes then shrink as one
  Vec2 squareShift;               // moves it in a nearly square window
  float beside = 0;               // there alone it shrinks, until so much of the width is left beside it
  Vec2 shift_;
};
