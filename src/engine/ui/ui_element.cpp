/*
 * Gives elements their UiRect and throws, naming the node, without one.
 */
#include "engine/ui/ui_element.h"

#include "engine/scene/node.h"

UiRect& UiElement::GetRect() const {
  if (auto* rect = Get<UiRect>()) return *rect;
  throw std::logic_error("node " + GetNode().name + " needs a UiRect");
}
