#pragma once
#include "engine/math/rect.h"
#include "engine/scene/component.h"

ENUM(GUILayouterType, Horizontal = 0, Vertical = 1)
ENUM(GUILayoutCellType, FixedSize = 0, Flexible = 1, RelativeFixedSize = 2)
ENUM(AnchorType, Top = 0, Bottom = 1, Left = 2, Right = 3, Center = 4)

struct LayoutCellInfo {
  GUILayouterType type = GUILayouterType::Horizontal;  // of the layouter around the cell
  AnchorType anchor = AnchorType::Center;
  Rect cellRect;
  Vec2 AnchorPoint() const;  // from the middle of the cell
};

// What may fill a cell.
class ILayoutCellHandler {
 public:
  virtual ~ILayoutCellHandler() = default;
  virtual void RepositionForCell(const LayoutCellInfo& info) = 0;
};

// One part of a GUILayouter. Stands in the middle of it and passes its rectangle on.
class GUILayoutCell : public Component {
 public:
  GUILayoutCellType cellType = GUILayoutCellType::FixedSize;
  float sizeValue = 0;  // pixels, a share of the layouter's length, or the weight of a flexible one
  AnchorType cellContentAnchor = AnchorType::Center;
  std::vector<Ref<Node>> layoutHandlerObjects;
  REFLECT(GUILayoutCell, cellType, sizeValue, cellContentAnchor, layoutHandlerObjects)

  const Rect& ReceivedRect() const { return receivedRect_; }
  GUILayouterType ReceivedType() const { return receivedType_; }
  void Reposition(GUILayouterType layouterType, const Rect& rect);
  void InitHandlerObjects();
  void ResetLayoutHandlers() { layoutHandlers_.clear(); }

  void OnCreate() override { InitHandlerObjects(); }

 private:
  Rect receivedRect_;
  GUILayouterType receivedType_ = GUILayouterType::Horizontal;
  std::vector<Ref<ILayoutCellHandler>> layoutHandlers_;
};
