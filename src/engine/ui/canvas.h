#pragma once
#include "engine/math/affine.h"
#include "engine/render/drawable.h"

class UiRect;

// What lies below its node is interface: drawn in the order of the tree, with taps reaching the topmost.
// On the screen it covers the window, in units of the design scaled by the window's shorter side; its
// node is the middle. In the world it is a board that cameras see.
//
// Canvases are drawn like anything else by sorting layer, order and z, which may change at any time. One
// below another on the screen takes its part of the tree out of that one and has a place of its own. On a
// board everything stays in the order of the tree.
class Canvas final : public Drawable {
 public:
  bool isInWorld = false;  // counts for the outermost canvas
  REFLECT(Canvas, isInWorld)

  bool IsOnScreen() const { return !isInWorld && !GetCanvas(); }  // and covers the window
  Vec2 ScreenUnits() const;                                       // the window's size
  Vec2 ToWorld(Vec2 pixel) const;                                 // where a pixel of the window lies for its nodes
  Affine View() const;                                            // the other way
  bool Holds(const Node& child) const;  // a child of its tree that has no canvas of its own to draw it

  void Draw(Painter& painter) override;  // a board; the screen's are drawn by DrawAll
  Rect Bounds() const override;
  void OnEnable() override;
  void OnDisable() override;
  void LateTick() override;

  static void DrawAll(Painter& painter);   // those on the screen
  static std::vector<Canvas*> TopFirst();  // as taps meet them

 private:
  const Canvas& Outermost() const;
  void Layout();
  static void ArrangeGroups(const Node& node);
  static void PlaceRects(const Node& node, const UiRect* parent, Vec2 parentSize);
  void DrawTree(Painter& painter, const Node& node) const;
};

// Fades everything on its node and below; may keep taps away from it.
class CanvasGroup final : public Component {
 public:
  float alpha = 1;
  bool isInteractable = true;  // off: its buttons take no taps, but still cover what is behind
  bool blocksRaycasts = true;  // off: taps go through
  REFLECT(CanvasGroup, alpha, isInteractable, blocksRaycasts)
};

// What lies below its node is only seen, and tapped, within its rectangle.
class Mask final : public Component {
 public:
  REFLECT(Mask)
};
