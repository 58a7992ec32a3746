#pragma once
#include <optional>

#include "engine/render/pixels.h"

// An SVG drawing, or one top-level group of it by id. Coordinates are the drawing's own, with y
// turned up: the point (x, y) of the file is (x, -y) here.
class Drawing {
 public:
  struct Part {
    std::string id, parent;
    Vec2 pivot;
    std::string markup;
  };
  explicit Drawing(const std::string& svg);  // throws std::runtime_error when it is none

  const Rect& Area() const { return area_; }                 // the view box
  const std::vector<Part>& Parts() const { return parts_; }  // in drawing order
  const Part* Find(std::string_view id) const;

  // Any thread may rasterise. `part` null: everything.
  Pixels Rasterise(const Part* part, const Rect& area, float pixelsPerUnit) const;
  // Where the part has visible pixels; empty when it has none.
  std::optional<Rect> VisibleArea(const Part* part) const;

 private:
  Rect area_;
  std::string definitions_, everything_;
  std::vector<Part> parts_;
};
