#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/math/rect.h"

// A picture in memory: RGBA bytes with premultiplied alpha, the upper row first.
struct Pixels {
  int width = 0, height = 0;
  std::vector<std::uint32_t> data;

  Pixels() = default;
  Pixels(int w, int h) : width(w), height(h), data(static_cast<std::size_t>(w) * static_cast<std::size_t>(h)) {}
  std::uint32_t& At(int x, int y) {
    return data[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)];
  }
  std::uint32_t At(int x, int y) const { return const_cast<Pixels*>(this)->At(x, y); }
  bool IsEmpty() const { return data.empty(); }

  Pixels Half() const;  // each pixel the mean of four

  void SavePng(const std::filesystem::path& file) const;
  static Pixels LoadPng(const std::string& content);
};

// The biggest and the mean difference of two pictures' channels, 0 to 255; 255 when the sizes differ.
struct PixelDifference {
  int largest = 255;
  double mean = 255;
};
PixelDifference Compare(const Pixels& a, const Pixels& b);
