#pragma once
#include <vector>

#include "engine/math/rect.h"
#include "engine/scene/component.h"

class Painter;

// Anything drawn in the world by a camera. Sorted by sorting layer, then order, then the node's z
// (smaller is farther away); what is equal stays in order of being enabled.
class Drawable : public Component {
 public:
  int sortingLayer = 0;
  int order = 0;
  REFLECT(Drawable, sortingLayer, order)

  virtual void Draw(Painter& painter) = 0;  // in world coordinates
  virtual Rect Bounds() const = 0;          // in the world; outside the view it is not drawn

  void OnEnable() override;
  void OnDisable() override;
  static std::vector<Drawable*>& All();  // the enabled ones
};
