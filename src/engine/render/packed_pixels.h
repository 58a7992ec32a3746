#pragma once
#include "engine/render/pixels.h"

// A picture that waits to be shown. Drawings take a twentieth of their room this way, and a screenful is
// unpacked in a millisecond or two.
class PackedPixels {
 public:
  PackedPixels() = default;
  explicit PackedPixels(const Pixels& pixels);
  Pixels Unpack() const;
  Vec2 Size() const { return {static_cast<float>(width_), static_cast<float>(height_)}; }
  bool IsEmpty() const { return packed_.empty(); }

 private:
  int width_ = 0, height_ = 0;
  std::vector<std::byte> packed_;
};
