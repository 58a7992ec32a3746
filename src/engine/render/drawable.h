#pragma once
#include <tuple>
#include <vector>

#include "engine/math/rect.h"
#include "engine/scene/component.h"

class Canvas;
class Painter;

// Anything drawn. In the world a camera draws it, sorted by sorting layer, then order, then the node's
// z (smaller is farther away); what is equal stays in order of being enabled. Below a canvas it is drawn
// where it stands in the tree. Classes with an OnEnable or OnDisable of their own call these.
class Drawable : public Component {
 public:
  int sortingLayer = 0;
  int order = 0;
  REFLECT(Drawable, sortingLayer, order)

  virtual void Draw(Painter& painter) = 0;  // in world coordinates
  virtual Rect Bounds() const = 0;          // in the world; outside the view it is not drawn

  // What is drawn first compares less.
  std::tuple<int, int, float> Depth() const;

  void OnEnable() override;
  void OnDisable() override;
  static std::vector<Drawable*>& All();  // the enabled ones
  Canvas* GetCanvas() const;             // the nearest above this component; null in the world

 private:
  mutable Canvas* canvas_ = nullptr;
  mutable int treeVersion_ = -1;
};
