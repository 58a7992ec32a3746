/*
 * Compresses a picture's pixels with zstd and restores them; the size is kept beside the bytes,
 * because Unpack needs it to make room before decompressing.
 */
#include "engine/render/packed_pixels.h"

#include <zstd.h>

namespace {
std::size_t Checked(std::size_t result) {
  // zstd reports errors through the same number as sizes, so each result passes through here
  // before use.
  if (ZSTD_isError(result)) throw std::runtime_error(std::string("can't pack a picture: ") + ZSTD_getErrorName(result));
  return result;
}
}  // namespace

PackedPixels::PackedPixels(const Pixels& pixels) : width_(pixels.width), height_(pixels.height) {
  const auto bytes = std::as_bytes(std::span(pixels.data));
  const auto bound = ZSTD_compressBound(bytes.size());
  // Room for the worst case; only the part really filled is copied into packed_.
  const auto room = std::make_unique_for_overwrite<std::byte[]>(bound);  // most of it is never touched
  const auto size = Checked(ZSTD_compress(room.get(), bound, bytes.data(), bytes.size(), 1));
  packed_.assign(room.get(), room.get() + size);
}

Pixels PackedPixels::Unpack() const {
  Pixels pixels(width_, height_);
  const auto bytes = std::as_writable_bytes(std::span(pixels.data));
  Checked(ZSTD_decompress(bytes.data(), bytes.size(), packed_.data(), packed_.size()));
  return pixels;
}
