/*
 * On creation and at each resize of the window, blends the three scale factors by the window's
 * aspect ratio, multiplies the blend by the scale at which targetSize just fits, and sizes the
 * rectangle to cover the window at that scale.
 */
#include "toolkit/layout/canvas_scale_factor_adapter.h"

#include "engine/platform/input.h"
#include "engine/scene/node.h"

template struct Registered<CanvasScaleFactorAdapter>;

namespace {
// A square design leaves no way between the shapes: either end of it.
float Share(float part, float whole) { return whole > 0 ? part / whole : part < 0 ? 0.f : 1.f; }
}  // namespace

void CanvasScaleFactorAdapter::OnCreate() {
  Listen(Screen::resized, &CanvasScaleFactorAdapter::UpdateCanvasScale);
  UpdateCanvasScale();
}

float CanvasScaleFactorAdapter::ScaleFactor() const {
  const float aspect = Screen::size.x / Screen::size.y;
  const auto [shorter, longer] = std::minmax({targetSize.x, targetSize.y});
  const float fitting = std::min(Screen::size.x / targetSize.x, Screen::size.y / targetSize.y);
  if (aspect <= 1) {
    const float upright = shorter / longer;
    // Before the curve, 0 is the design's own upright shape and 1 a square: for 2272x1280 upright
    // is 0.563, so an aspect of 0.78 gives about 0.5.
    const float t = verticalSquareScaleFactorCurve(Share(aspect - upright, 1 - upright));
    return fitting * verticalSquareScaleMultiplierCurve(t) * Lerp(verticalScaleFactor, squareScaleFactor, Clamp01(t));
  }
  const float t = horizontalSquareScaleFactorCurve(Share(aspect - 1, longer / shorter - 1));
  return fitting * horizontalSquareScaleMultiplierCurve(t) * Lerp(squareScaleFactor, horizontalScaleFactor, Clamp01(t));
}
void CanvasScaleFactorAdapter::UpdateCanvasScale() {
  auto* rect = Get<UiRect>();
  if (!rect) return;
  const float factor = ScaleFactor(), scale = factor / Screen::Ratio();
  rect->anchor = {};
  // Size times factor is the window again: at factor 0.5, 1136x640 pixels become 2272x1280 units.
  rect->size = Screen::size / factor;
  GetNode().SetScale({scale, scale});
}
