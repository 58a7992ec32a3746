#pragma once
#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/math/rect.h"

struct SDL_Surface;

// A picture in memory: RGBA bytes with premultiplied alpha, the upper row first.
struct Pixels {
  int width = 0, height = 0;
  std::vector<std::uint32_t> data;

  Pixels() = default;
  Pixels(int w, int h) : width(w), height(h), data(static_cast<std::size_t>(w) * static_cast<std::size_t>(h)) {}
  // The first columns of a surface of RGBA bytes with straight alpha.
  Pixels(const SDL_Surface& surface, int columns);
  std::size_t Index(int x, int y) const {
    return static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x);
  }
  std::uint32_t& At(int x, int y) { return data[Index(x, y)]; }
  std::uint32_t At(int x, int y) const { return data[Index(x, y)]; }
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
