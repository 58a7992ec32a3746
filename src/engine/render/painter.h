#pragma once
#include <cstdint>
#include <span>

#include "engine/math/affine.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"

class Texture;

struct Vertex {
  Vec2 position;
  Color color;
  Vec2 uv;  // 0 to 1 over the texture's Area, (0, 0) in its upper left corner
};

// Draws into the current frame. Coordinates go through the view, which the camera or the canvas
// sets; y points up. Calls are batched by texture.
class Painter {
 public:
  virtual ~Painter() = default;
  // A texture of null draws plain colour.
  virtual void Mesh(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices) = 0;
  // The whole picture; `place` maps the drawing's own coordinates (see Texture::Area).
  virtual void Picture(const Texture& texture, const Affine& place, Color tint = {}) = 0;
  void Fill(const Rect& rect, Color color);

  // Both fill a rectangle, given in the coordinates that `place` maps.
  // Sliced: the ends and corners, `corner` units of the drawing wide and high, are shown `scale` times as
  // large and never stretch; those of a rectangle too small for them shrink.
  void Sliced(const Texture& texture, const Rect& rect, const Affine& place, Vec2 corner, float scale = 1,
              Color tint = {});
  // Tiled: the drawing again and again, from the upper left corner on.
  void Tiled(const Texture& texture, const Rect& rect, const Affine& place, Color tint = {});

  virtual void SetView(const Affine& toPixels) = 0;  // to pixels of the target, y up from its lower left corner
  virtual const Affine& View() const = 0;
  virtual void SetOpacity(float opacity) = 0;  // of all that follows
  virtual float Opacity() const = 0;
  // Only what lies in the rectangle, given in view coordinates, is drawn; nested ones intersect.
  virtual void PushClip(const Rect& rect) = 0;
  virtual void PopClip() = 0;
  virtual Vec2 TargetSize() const = 0;  // pixels
};
