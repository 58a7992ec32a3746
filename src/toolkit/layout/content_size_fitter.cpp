/*
 * Runs the base layout first, then caps each side of its own rectangle at parentRect's size less
 * parentPadding; smaller sides stay.
 */
#include "toolkit/layout/content_size_fitter.h"

#include "engine/scene/node.h"

template struct Registered<ContentSizeFitterWithParent>;

void ContentSizeFitterWithParent::Arrange() {
  LayoutGroup::Arrange();
  auto* own = Get<UiRect>();
  if (!fit || !parentRect || !own) return;
  const Vec2 room = parentRect->Size() - parentPadding;
  own->size = {std::min(own->size.x, room.x), std::min(own->size.y, room.y)};
}
