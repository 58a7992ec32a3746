#pragma once
#include <optional>

#include "engine/math/rect.h"
#include "engine/scene/component.h"

// Where a rectangle holds on to its parent's: two points in shares of it. In data a pair of points, or
// a name: "tl", "t", "tr", "l", "c", "r", "bl", "b", "br", or "fill" for all of it.
struct Anchor {
  Vec2 min{0.5f, 0.5f}, max{0.5f, 0.5f};
  REFLECT(Anchor, min, max)
  static Anchor FromText(std::string_view name);
  bool operator==(const Anchor&) const = default;
};

// The place of an element on a canvas. The node stands on the rectangle's pivot; moving, turning and
// scaling the node works as anywhere, until the layout changes.
class UiRect final : public Component {
 public:
  Anchor anchor;
  Vec2 pivot{0.5f, 0.5f};
  Vec2 position;        // of the pivot, from the anchor
  Vec2 size{100, 100};  // added to the distance of the anchor's points
  REFLECT(UiRect, anchor, pivot, position, size)

  Vec2 Size() const;
  Vec2 ParentSize() const;
  Rect Local() const;  // around the node
  bool Contains(Vec2 worldPoint) const;

  void OnCreate() override;
  void Place();                                         // moves the node if anything above has changed
  Vec2 PlaceIn(const UiRect* parent, Vec2 parentSize);  // the same for who knows them already; returns Size()

  // A passing look that neither moves the node nor what a tap meets.
  Vec2 drawOffset;
  float drawScale = 1;

 private:
  struct Input {
    Anchor anchor;
    Vec2 pivot, position, size, parentSize, parentPivot;
    bool operator==(const Input&) const = default;
  };
  std::optional<Input> placed_;
};
