/*
 * Converts between PNG files with straight alpha and the premultiplied pixels kept in memory,
 * halves pictures and compares them. Loading premultiplies in the surface constructor, and saving
 * undoes that on a copy. The arithmetic works on whole 32-bit values with alpha in the top byte.
 */
#include "engine/render/pixels.h"

#include <SDL_image.h>

namespace {
using SurfacePtr = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

std::uint32_t Premultiplied(std::uint32_t rgba) {
  const std::uint32_t alpha = rgba >> 24;
  if (alpha == 255) return rgba;
  if (alpha == 0) return 0;
  // Rounds to the nearest value: 200 at alpha 128 becomes (25600 + 127) / 255 = 100. Straight
  // turns that into 199, so a round trip can lose a little.
  const auto part = [&](int shift) { return ((rgba >> shift & 0xFF) * alpha + 127) / 255 << shift; };
  return alpha << 24 | part(16) | part(8) | part(0);
}
std::uint32_t Straight(std::uint32_t rgba) {
  const std::uint32_t alpha = rgba >> 24;
  if (alpha == 255 || alpha == 0) return rgba;
  const auto part = [&](int shift) {
    // A channel larger than its alpha would exceed 255 and spill into the next channel, hence the
    // limit.
    return std::min(255u, ((rgba >> shift & 0xFF) * 255 + alpha / 2) / alpha) << shift;
  };
  return alpha << 24 | part(16) | part(8) | part(0);
}
}  // namespace

Pixels::Pixels(const SDL_Surface& surface, int columns) : Pixels(std::min(columns, surface.w), surface.h) {
  for (int y = 0; y < height; ++y) {
    // The pitch counts bytes and may include padding after the row, so the step is made on bytes
    // and not on pixels.
    const auto* row = reinterpret_cast<const std::uint32_t*>(static_cast<const std::byte*>(surface.pixels) +
                                                             static_cast<std::ptrdiff_t>(y) * surface.pitch);
    std::transform(row, row + width, &At(0, y), Premultiplied);
  }
}

Pixels Pixels::Half() const {
  // Odd sizes round up: 5 x 3 becomes 3 x 2.
  Pixels half((width + 1) / 2, (height + 1) / 2);
  const auto mean = [](std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
    constexpr std::uint32_t kEvery = 0x00FF00FF, kHalf = 0x00020002;  // two channels at a time
    // Each channel has 16 bits to itself, and four of them plus the rounding 2 reach at most 1022,
    // so nothing carries into its neighbour. For 10, 11, 11, 11 the result is 45 >> 2 = 11.
    const std::uint32_t low = (a & kEvery) + (b & kEvery) + (c & kEvery) + (d & kEvery) + kHalf;
    const std::uint32_t high = (a >> 8 & kEvery) + (b >> 8 & kEvery) + (c >> 8 & kEvery) + (d >> 8 & kEvery) + kHalf;
    return (low >> 2 & kEvery) | (high >> 2 & kEvery) << 8;
  };
  for (int y = 0; y < half.height; ++y) {
    // With an odd height the last row is paired with itself.
    const std::uint32_t *upper = &data[Index(0, y * 2)], *lower = &data[Index(0, std::min(y * 2 + 1, height - 1))];
    std::uint32_t* row = &half.At(0, y);
    for (int x = 0; x < width / 2; ++x) row[x] = mean(upper[x * 2], upper[x * 2 + 1], lower[x * 2], lower[x * 2 + 1]);
    // The last column of an odd width has no right neighbour and counts twice.
    if (const int last = width - 1; width % 2) row[last / 2] = mean(upper[last], upper[last], lower[last], lower[last]);
  }
  return half;
}

Pixels Pixels::LoadPng(const std::string& content) {
  SDL_RWops* stream = SDL_RWFromConstMem(content.data(), static_cast<int>(content.size()));
  // The 1 makes SDL_image close the stream, also when loading fails.
  const SurfacePtr loaded(IMG_Load_RW(stream, 1), &SDL_FreeSurface);
  if (!loaded) throw std::runtime_error(std::string("not a picture: ") + IMG_GetError());
  const SurfacePtr surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), &SDL_FreeSurface);
  return {*surface, surface->w};
}

void Pixels::SavePng(const std::filesystem::path& file) const {
  // The surface below only borrows these pixels, so the copy must be declared before it and
  // outlive it.
  auto straight = data;
  std::ranges::transform(straight, straight.begin(), Straight);
  const SurfacePtr surface(
      SDL_CreateRGBSurfaceWithFormatFrom(straight.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32),
      &SDL_FreeSurface);
  if (!surface || IMG_SavePNG(surface.get(), file.c_str()) != 0)
    throw std::runtime_error("can't write " + file.string() + ": " + IMG_GetError());
}

PixelDifference Compare(const Pixels& a, const Pixels& b) {
  if (a.width != b.width || a.height != b.height || a.IsEmpty()) return {};
  int largest = 0;
  double sum = 0;
  for (std::size_t i = 0; i < a.data.size(); ++i) {
    for (int shift = 0; shift < 32; shift += 8) {
      const int difference =
          std::abs(static_cast<int>(a.data[i] >> shift & 0xFF) - static_cast<int>(b.data[i] >> shift & 0xFF));
      largest = std::max(largest, difference);
      sum += difference;
    }
  }
  // Averages over all four channels: one pixel differing by 8 in a single channel gives a largest
  // of 8 and a mean of 2.
  return {largest, sum / (static_cast<double>(a.data.size()) * 4)};
}
