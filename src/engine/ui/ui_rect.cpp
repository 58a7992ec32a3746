/*
 * Turns anchor, pivot, position and size into a node position. Place looks up the parent and its
 * size, and PlaceIn does the reckoning, returning the element's size so that a caller can hand it
 * on to the children.
 */
#include "engine/ui/ui_rect.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

template struct Registered<UiRect>;

Anchor Anchor::FromText(std::string_view name) {
  if (name == "fill") return {{0, 0}, {1, 1}};
  // Sides not named stay in the middle: "t" is (0.5, 1), "tl" is (0, 1).
  Vec2 at{0.5f, 0.5f};
  for (const char side : name) {
    if (side == 't')
      at.y = 1;
    else if (side == 'b')
      at.y = 0;
    else if (side == 'l')
      at.x = 0;
    else if (side == 'r')
      at.x = 1;
    else if (side != 'c')
      throw std::invalid_argument("no anchor is called \"" + std::string(name) + "\"");
  }
  return {at, at};
}

Vec2 UiRect::ParentSize() const {
  // The rectangle of an on-screen canvas itself measures against the screen, not its parent node.
  if (const auto* canvas = Get<Canvas>(); canvas && canvas->IsOnScreen()) return canvas->ScreenUnits();
  const Node* parent = GetNode().Parent();
  const auto* rect = parent ? parent->Get<UiRect>() : nullptr;
  if (rect) return rect->Size();
  const auto* canvas = parent ? parent->Get<Canvas>() : nullptr;
  return canvas && canvas->IsOnScreen() ? canvas->ScreenUnits() : Vec2{};
}
Vec2 UiRect::Size() const {
  // Most don't stretch: this spares them the way up.
  return anchor.min == anchor.max ? size : ParentSize() * (anchor.max - anchor.min) + size;
}
Rect UiRect::Local() const {
  const Vec2 whole = Size();
  return {-(whole * pivot), whole * (Vec2{1, 1} - pivot)};
}
bool UiRect::Contains(Vec2 worldPoint) const {
  const Pose pose = GetNode().WorldPose();
  const bool isFlat = pose.scale.x == 0 || pose.scale.y == 0;  // shrunk to nothing: every point would be its middle
  return !isFlat && Local().Contains(pose.ToLocal(worldPoint));
}

void UiRect::OnCreate() { Place(); }
void UiRect::Place() {
  const Node* parent = GetNode().Parent();
  PlaceIn(parent ? parent->Get<UiRect>() : nullptr, ParentSize());
}
Vec2 UiRect::PlaceIn(const UiRect* parent, Vec2 parentSize) {
  const Input input{anchor, pivot, position, size, parentSize, parent ? parent->pivot : Vec2{0.5f, 0.5f}};
  // Unchanged input leaves the node alone, so a position set by others lasts until the layout
  // changes.
  if (placed_ != input) {
    placed_ = input;
    const Vec2 held = anchor.min + (anchor.max - anchor.min) * pivot;
    // Counted from the parent's pivot, where its node stands: anchor "tl" and position (10, -10)
    // in a centred parent of 400 by 600 give (-190, 290).
    GetNode().SetPosition((held - input.parentPivot) * parentSize + position);
  }
  return parentSize * (anchor.max - anchor.min) + size;
}
