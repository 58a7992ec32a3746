/*
 * Takes away the space that hidden children leave at the bottom of a panel, and moves the
 * children, the foot and siblings on the same anchor to match. Fit first undoes the previous
 * shortening, so it can be called again whenever the shown children change.
 */
#include "ui/popups/fitted_panel.h"

#include "engine/scene/node.h"

template struct Registered<FittedPanel>;

bool FittedPanel::IsAtFoot(const UiRect* rect) const {
  return std::ranges::any_of(foot, [&](const auto& one) { return one.Get() == rect; });
}

void FittedPanel::Fit() {
  Shorten(-spare_);
  // If the lowest shown child ends at -100 and the lowest of all at -160, spare_ is 60.
  spare_ = Lowest(true) - Lowest(false);
  Shorten(spare_);
}

float FittedPanel::Lowest(bool onlyShown) const {
  float lowest = std::numeric_limits<float>::max();
  for (const Node& child : GetNode().Children())
    if (const auto* rect = child.Get<UiRect>(); !IsAtFoot(rect) && (child.IsActive() || !onlyShown))
      lowest = std::min(lowest, rect->position.y - rect->size.y / 2);
  return lowest;
}

// Everything stays in the middle of the screen.
void FittedPanel::Shorten(float by) {
  // The panel shrinks about its centre: 60 less moves the top edge down by 30 and the bottom edge
  // up by 30. The children go with the top, the foot with the bottom.
  Get<UiRect>()->size.y -= by;
  for (Node& child : GetNode().Children()) {
    auto* rect = child.Get<UiRect>();
    rect->position.y += (IsAtFoot(rect) ? by : -by) / 2;
  }
  for (Node& guest : GetNode().Parent()->Children())
    if (auto* rect = guest.Get<UiRect>(); &guest != &GetNode() && rect->anchor == Anchor()) rect->position.y -= by / 2;
}
