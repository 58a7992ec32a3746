/*
 * Scales its node evenly, on enabling and again in LateTick, so it follows changes of size.
 */
#include "ui/widgets/rect_scale_fitter.h"

#include "engine/scene/node.h"

template struct Registered<RectScaleFitter>;

void RectScaleFitter::Fit() {
  const auto* parent = GetNode().Parent()->Get<UiRect>();
  const Vec2 own = Get<UiRect>()->Size();
  if (!parent || own.x <= 0 || own.y <= 0) return;
  // A parent of 200 by 100 around a square of 100 gives 2 and 1: fitting takes 1, covering 2.
  const auto [smaller, larger] = std::minmax({parent->Size().x / own.x, parent->Size().y / own.y});
  const float scale = m_FitMode == AspectMode::FitInParent ? smaller : larger;
  GetNode().SetScale({scale, scale});
}
