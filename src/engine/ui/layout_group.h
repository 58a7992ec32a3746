#pragma once
#include "engine/ui/ui_rect.h"

ENUM(GroupDirection, Horizontal, Vertical)
ENUM(GroupAlign, Start, Centre, End)

// Sets the active children in a row, a column or, with `columns`, a grid of them: from the left and from
// the top. With `fit`, its rectangle takes the size of its content.
class LayoutGroup : public Component {
 public:
  GroupDirection direction = GroupDirection::Horizontal;
  float spacing = 0;
  Vec2 padding;                           // left and right; top and bottom
  GroupAlign align = GroupAlign::Centre;  // of the row as a whole, when there is room left
  int columns = 0;
  bool fit = false;
  bool keepAcross = false;  // the children stay where they are in the other direction
  REFLECT(LayoutGroup, direction, spacing, padding, align, columns, fit, keepAcross)

  virtual void Arrange();  // the canvas calls it

 private:
  void LimitTexts(const std::vector<UiRect*>& rects, float width) const;
};
