#pragma once
#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/math/rect.h"
#include "engine/render/pixels.h"

class Drawing;

// A picture of assets/art: a whole SVG or PNG ("art/coin.svg"), or one part of an SVG
// ("art/penguin.svg#head"). Its size is known without a window; pixels are made on all cores before
// the first frame that follows its loading, in the resolution of the window.
//
// A drawing's coordinates have y down. Here the point (x, y) of a drawing is (x, -y), and y points
// up; the upper left corner of most drawings is (0, 0).
class Texture {
 public:
  explicit Texture(const std::string& path);
  // A picture made at run time, a glyph for example: one pixel a unit, or as large as `area`.
  explicit Texture(Pixels pixels);
  Texture(Pixels pixels, const Rect& area);
  ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  const Rect& Area() const { return area_; }  // of the whole drawing, in units
  Vec2 Size() const { return area_.Size(); }
  Vec2 Pivot() const { return pivot_; }  // of a part; else the middle

  struct Raster {
    Pixels pixels;
    Rect area;  // what the pixels show: a part is cropped to what is visible
  };
  Raster Rasterise(float pixelsPerUnit) const;  // any thread; no pixels when nothing is visible

  static constexpr int kNowhere = -1;
  int atlasIndex = kNowhere;  // the atlas's business

 private:
  Rect area_;
  Vec2 pivot_;
  std::string path_;
  std::shared_ptr<const Drawing> drawing_;  // shared by its parts
  std::string part_;
  Pixels pixels_;
};

template <>
struct AssetLoader<Texture> {
  static std::shared_ptr<Texture> Load(const std::string& path) { return std::make_shared<Texture>(path); }
};
template <>
struct AssetLoader<Drawing> {
  static std::shared_ptr<Drawing> Load(const std::string& path);
};
