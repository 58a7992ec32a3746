#pragma once
#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/math/rect.h"

struct AtlasEntry;  // the picture's place on the graphics card; the painter's business

// A picture of assets/art: a whole SVG or PNG ("art/coin.svg"), or one part of an SVG
// ("art/penguin.svg#head"). Its size is known without a window; pixels are made when it is first
// needed, on all cores for everything that a template names.
//
// A drawing's coordinates have y down. Here the point (x, y) of a drawing is (x, -y): the upper left
// corner of the view box lies at its own coordinates with y turned, and y points up.
class Texture {
 public:
  Vec2 Size() const { return area_.Size(); }  // of the whole drawing, in units
  const Rect& Area() const { return area_; }  // the view box

 private:
  friend struct AssetLoader<Texture>;
  friend class TextureStore;
  Rect area_;
  std::string path_;
  std::shared_ptr<AtlasEntry> entry_;
};

template <>
struct AssetLoader<Texture> {
  static std::shared_ptr<Texture> Load(const std::string& path);
};
