#pragma once
#include <vector>

#include "engine/animation/curve.h"
#include "engine/animation/gradient.h"
#include "engine/render/drawable.h"
#include "engine/render/painter.h"
#include "engine/render/texture.h"

// A ribbon along the way its node went in the last moments. "Over length" goes from 0 at the node to
// 1 at the tail. It starts anew whenever it is enabled.
class Trail : public Drawable {
 public:
  bool isUnscaled = false;
  float life = 0.5f;  // seconds until a point is gone
  float width = 40;
  Curve widthOverLength;
  Asset<Texture> texture;  // its left edge lies at the node
  Color color;
  Gradient colorOverLength;
  REFLECT(Trail, isUnscaled, (life, .min = 0.02, .max = 10), width, widthOverLength, (texture, .optional = true), color,
          colorOverLength)

  void Clear() { points_.clear(); }
  void ScaleBy(float factor) { width *= factor; }

  void Animate(float dt) override;
  void Draw(Painter& painter) override;
  Rect Bounds() const override;
  void OnEnable() override;

 private:
  struct Point {
    Vec2 position;
    float age;
  };
  std::vector<Point> points_;  // oldest first; the last one is at the node
  std::vector<Vertex> vertices_;
  std::vector<int> indices_;
};
