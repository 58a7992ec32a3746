#include "core/gui/layout/narrow_window_fitter.h"

#include "engine/platform/input.h"
#include "engine/scene/node.h"

template struct Registered<NarrowWindowFitter>;

float NarrowWindowFitter::Scale() {
  constexpr float kNarrowest = 1707;
  return std::min(1.f, Screen::size.x / Screen::Ratio() / kNarrowest);
}
void NarrowWindowFitter::Fit() { GetNode().SetScale({Scale(), Scale()}); }
