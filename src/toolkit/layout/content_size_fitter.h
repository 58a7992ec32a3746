#pragma once
#include "engine/ui/layout_group.h"

// With `fit`, grows with its content only as far as another rectangle has room.
class ContentSizeFitterWithParent : public LayoutGroup {
 public:
  Ref<UiRect> parentRect;
  Vec2 parentPadding;  // that stays free in it
  REFLECT(ContentSizeFitterWithParent, (parentRect, .optional = true), parentPadding)
  void Arrange() override;
};
