/*
 * Fits a node to narrow windows by scale and, where set up, by position. Fit runs again at every
 * late tick, so it first takes off shift_, what it added last time, and then adds the new shift;
 * otherwise the shifts would pile up.
 */
#include "core/gui/narrow_window_fitter.h"

#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/ui/ui_rect.h"

template struct Registered<NarrowWindowFitter>;

namespace {
constexpr float kNarrow = 0.98f;
}

float NarrowWindowFitter::Scale() {
  constexpr float kNarrowest = 1707;
  return std::min(1.f, Screen::size.x / Screen::Ratio() / kNarrowest);
}
bool NarrowWindowFitter::IsSquare() {
  constexpr float kHighest = 1680;
  return Scale() < kNarrow && Screen::size.y / Screen::Ratio() < kHighest;
}
float NarrowWindowFitter::ScaleBeside() const {
  // In a nearly square window 1600 units wide, with beside 600, an element 1250 wide gets 1000 /
  // 1250 = 0.8.
  const float room = Screen::size.x / Screen::Ratio() - beside;
  return IsSquare() ? std::min(1.f, room / Get<UiRect>()->Size().x) : 1;
}
void NarrowWindowFitter::Fit() {
  const float scale = beside > 0 ? ScaleBeside() : Scale();
  GetNode().SetScale({scale, scale});
  if (drop == 0 && !isNearerToAnchor && squareShift == Vec2{}) return;
  auto& position = Get<UiRect>()->position;
  const Vec2 place = position - shift_;  // a tween may move it meanwhile
  shift_ = {0, scale < kNarrow ? -drop : 0};
  if (IsSquare()) shift_ += squareShift;
  // At scale 0.8 a place of 100 gets -20 and ends at 80.
  if (isNearerToAnchor) shift_ += place * (scale - 1);
  position = place + shift_;
}
