#pragma once
#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/math/rect.h"
#include "engine/render/pixels.h"

class Drawing;

// A picture of assets/art: a whole SVG or PNG ("art/coin.svg"), or one part of an SVG
// ("art/penguin.svg#head"). Its size is known without a window; pixels are made in the
// background once a window is there, in its resolution, or at once when a frame needs them.
//
// A drawing's coordinates have y down. Here the point (x, y) of a drawing is (x, -y), and y points
// up; the upper left corner of most drawings is (0, 0).
class Texture {
 public:
  // What its pixels are made from, on any thread, also when the texture itself is gone.
  struct Source {
    struct Raster {
      Pixels pixels;
      Rect area;  // what the pixels show: a part is cropped to what is visible
    };
    Raster Rasterise(float pixelsPerUnit) const;  // no pixels when nothing is visible

    Rect area;
    std::shared_ptr<const Drawing> drawing;  // shared by its parts
    std::string part;
    Pixels pixels;  // without a drawing
  };

  explicit Texture(const std::string& path);
  // A picture made at run time, a glyph for example: one pixel a unit, or as large as `area`.
  explicit Texture(Pixels pixels, std::optional<Rect> area = {});
  ~Texture();
  Texture(const Texture&) = delete;
  Texture& operator=(const Texture&) = delete;

  const Rect& Area() const { return source_->area; }  // of the whole drawing, in units
  Vec2 Size() const { return Area().Size(); }
  Vec2 Pivot() const { return pivot_; }  // of a part; else the middle

  const std::shared_ptr<const Source>& GetSource() const { return source_; }

  static constexpr int kNowhere = -1;
  int atlasIndex = kNowhere;  // the atlas's business

 private:
  std::shared_ptr<const Source> source_;
  Vec2 pivot_;
};

template <>
struct AssetLoader<Texture> {
  static std::shared_ptr<Texture> Load(const std::string& path) { return std::make_shared<Texture>(path); }
};
template <>
struct AssetLoader<Drawing> {
  static std::shared_ptr<Drawing> Load(const std::string& path);
};
