#pragma once
#include "engine/animation/curve.h"
#include "engine/ui/ui_rect.h"

// Covers the window and gives everything below it a size of its own for upright, square and wide windows. On a
// rectangle right below a canvas, in place of the scale that the canvas has.
class CanvasScaleFactorAdapter : public Component {
 public:
  Vec2 targetSize{2272, 1280};  // that it was drawn for
  float verticalScaleFactor = 1, squareScaleFactor = 1, horizontalScaleFactor = 1;
  // How the factors pass into each other, and what they are multiplied by on the way.
  Curve verticalSquareScaleFactorCurve = Curve::Linear(), horizontalSquareScaleFactorCurve = Curve::Linear();
  Curve verticalSquareScaleMultiplierCurve = Curve::Line(0, 1, 1, 1);
  Curve horizontalSquareScaleMultiplierCurve = Curve::Line(0, 1, 1, 1);
  REFLECT(CanvasScaleFactorAdapter, targetSize, verticalScaleFactor, squareScaleFactor, horizontalScaleFactor,
          verticalSquareScaleFactorCurve, horizontalSquareScaleFactorCurve, verticalSquareScaleMultiplierCurve,
          horizontalSquareScaleMultiplierCurve)

  void UpdateCanvasScale();
  void OnCreate() override;

 private:
  float ScaleFactor() const;  // pixels for a unit
};
