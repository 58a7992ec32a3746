/*
 * Takes the rectangle that a layouter assigns, moves the cell's node to its middle along the
 * layouter's direction and hands the rectangle to the handlers found on layoutHandlerObjects.
 * These are looked up at creation and kept.
 */
#include "toolkit/layout/layout_cell.h"

#include "core/logging/custom_debug.h"
#include "core/util/collections.h"
#include "engine/scene/node.h"

template struct Registered<GUILayoutCell>;

Vec2 LayoutCellInfo::AnchorPoint() const {
  const Vec2 half = cellRect.Size() / 2;
  switch (anchor) {
    case AnchorType::Top:
      return {0, half.y};
    case AnchorType::Bottom:
      return {0, -half.y};
    case AnchorType::Left:
      return {-half.x, 0};
    case AnchorType::Right:
      return {half.x, 0};
    case AnchorType::Center:
      break;
  }
  return {};
}

void GUILayoutCell::InitHandlerObjects() {
  constexpr std::string_view kNotFound = "(NOT_FOUND_HANDLERS)";
  for (const auto& object : layoutHandlerObjects) {
    const Ref<ILayoutCellHandler> handler = object ? object->Get<ILayoutCellHandler>() : nullptr;
    if (handler) {
      AddExclusive(layoutHandlers_, handler);
    } else if (!GetNode().name.ends_with(kNotFound)) {
      // The suffix added below keeps this from being logged again each time Reposition retries the
      // lookup.
      CustomDebug::LogWarning("no handlers found in GUILayoutCell references, gameObject name = {}", GetNode().name);
      GetNode().name += kNotFound;  // to be seen in the tree
    }
  }
}

void GUILayoutCell::Reposition(GUILayouterType layouterType, const Rect& rect) {
  receivedType_ = layouterType;
  receivedRect_ = rect;
  Vec2 position = GetNode().Position();
  // Only the divided direction is set, the other keeps its value: a horizontal rectangle from x
  // 100 to 300 puts the cell at x 200.
  if (layouterType == GUILayouterType::Horizontal)
    position.x = rect.Centre().x;
  else
    position.y = rect.Centre().y;
  GetNode().SetPosition(position);
  // Lets handlers be found that weren't there at creation, and fills the list again after
  // ResetLayoutHandlers.
  if (layoutHandlers_.empty()) InitHandlerObjects();
  for (const auto& handler : layoutHandlers_)
    if (handler) handler->RepositionForCell({layouterType, cellContentAnchor, rect});
}
