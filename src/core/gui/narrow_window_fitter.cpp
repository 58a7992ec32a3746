#include "core/gui/narrow_window_fitter.h"

#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/ui/ui_rect.h"

template struct Registered<NarrowWindowFitter>;

float NarrowWindowFitter::Scale() {
  constexpr float kNarrowest = 1707;
  return std::min(1.f, Screen::size.x / Screen::Ratio() / kNarrowest);
}
void NarrowWindowFitter::Fit() {
  constexpr float kNarrow = 0.98f;
  const float scale = Scale();
  GetNode().SetScale({scale, scale});
  if (drop == 0 && !isNearerToAnchor) return;
  auto& position = Get<UiRect>()->position;
  const Vec2 place = position - shift_;  // a tween may move it meanwhile
  shift_ = {0, scale < kNarrow ? -drop : 0};
  if (isNearerToAnchor) shift_ += place * (scale - 1);
  position = place + shift_;
}
