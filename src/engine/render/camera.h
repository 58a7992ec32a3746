#pragma once
#include "engine/math/affine.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/scene/component.h"
#include "engine/scene/layer.h"

class Drawable;
class Painter;

// Looks at the world around its node. With several, the one with the smallest order draws first and
// its background clears the frame.
class Camera : public Component {
 public:
  float size = 640;  // half of the view's height, in world units
  Color background{0.66f, 0.88f, 0.96f, 1};
  int order = 0;
  LayerMask layers = kAllLayers;  // of the nodes it shows
  REFLECT(Camera, size, background, order, layers)

  float Aspect() const;
  Rect View() const;                     // what it sees of the world (it does not turn)
  Vec2 ScreenToWorld(Vec2 pixel) const;  // pixels from the lower left corner of the window
  Vec2 WorldToScreen(Vec2 position) const;
  Affine ToPixels() const;

  void Draw(Painter& painter) const;
  void OnEnable() override;
  void OnDisable() override;
  static const std::vector<Camera*>& All();  // the enabled ones in their order
};
