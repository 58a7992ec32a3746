/*
 * Rescales the node at every late tick from the window's width and shifts it when the drop
 * changes.
 */
#include "core/gui/layout/narrow_window_fitter.h"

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
  GetNode().SetScale({Scale(), Scale()});
  const float wish = Scale() < kNarrow ? drop : 0;
  // Only the difference is applied: a drop of 40 lowers it by 40 once, and widening the window
  // gives the 40 back.
  if (wish != dropped_) Get<UiRect>()->position.y -= wish - std::exchange(dropped_, wish);
}
