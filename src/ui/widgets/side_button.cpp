/*
 * Moves the button to the origin of another node and mirrors the listed parts if asked to.
 */
#include "ui/widgets/side_button.h"

#include "engine/scene/node.h"

template struct Registered<SideButton>;

void SideButton::PlaceInto(Node& parent, bool isFlipping) {
  GetNode().SetParent(parent, Keep::Local);
  GetNode().SetLocal({});
  if (auto* rect = Get<UiRect>()) {
    rect->anchor = {};
    rect->position = {};
  }
  // A second negation would turn the parts back, so the flag lets one through.
  if (!isFlipping || std::exchange(_isFlipped, true)) return;
  for (const auto& rect : _flippable) {
    const Vec2 scale = rect->GetNode().Scale();
    rect->GetNode().SetScale({-scale.x, scale.y});
  }
}
