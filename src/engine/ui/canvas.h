#pragma once
#include "engine/math/affine.h"
#include "engine/render/drawable.h"

// What lies below its node is interface: drawn in the order of the tree, with taps reaching the topmost.
// On the screen it covers the window, in units of the design scaled by the window's shorter side; its
// node is the middle. In the world it is a board that cameras see. A canvas below another one is drawn
// by its own order: in front of, or behind, the whole of it.
class Canvas : public Drawable {
 public:
  bool isInWorld = false;
  REFLECT(Canvas, isInWorld)

  bool IsOnScreen() const { return !isInWorld && !GetCanvas(); }
  Vec2 ScreenUnits() const;        // the window's size
  Vec2 ToWorld(Vec2 pixel) const;  // where a pixel of the window lies for nodes of this canvas
  Affine View() const;             // the other way

  void Draw(Painter& painter) override;  // a board; the screen's are drawn by DrawAll
  Rect Bounds() const override;
  void OnEnable() override;
  void OnDisable() override;
  void LateTick() override;

  static void DrawAll(Painter& painter);   // those on the screen
  static std::vector<Canvas*> TopFirst();  // every enabled one, as taps meet them

 private:
  void Layout(Node& node);
  void DrawTree(Painter& painter, const Node& node) const;
};

// Fades everything on its node and below; may keep taps away from it.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool isInteractable = true;  // off: its buttons take no taps, but still cover what is behind
  bool blocksRaycasts = true;  // off: taps go through
  REFLECT(CanvasGroup, alpha, isInteractable, blocksRaycasts)
};

// What lies below its node is only seen, and tapped, within its rectangle.
class Mask : public Component {
 public:
  REFLECT(Mask)
};
