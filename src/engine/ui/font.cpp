#include "engine/ui/font.h"

#include "engine/platform/files.h"

namespace {
constexpr int kMeasure = 200;                           // pixels: fine enough to scale from
constexpr auto kFallback = "fonts/Comfortaa-Bold.ttf";  // Cyrillic and Greek

Pixels Cropped(const SDL_Surface& surface) {
  const auto alphaAt = [&](int x, int y) {
    const auto* row = static_cast<const std::byte*>(surface.pixels) + static_cast<std::ptrdiff_t>(y) * surface.pitch;
    return reinterpret_cast<const std::uint32_t*>(row)[x] >> 24;  // ARGB
  };
  int left = surface.w, right = -1, top = surface.h, bottom = -1;
  for (int y = 0; y < surface.h; ++y)
    for (int x = 0; x < surface.w; ++x)
      if (alphaAt(x, y)) {
        left = std::min(left, x);
        right = std::max(right, x);
        top = std::min(top, y);
        bottom = std::max(bottom, y);
      }
  if (right < 0) return {};
  constexpr int kClear = 1;  // smooth edges when it is scaled
  Pixels pixels(right - left + 1 + 2 * kClear, bottom - top + 1 + 2 * kClear);
  for (int y = top; y <= bottom; ++y)
    for (int x = left; x <= right; ++x) pixels.At(x - left + kClear, y - top + kClear) = alphaAt(x, y) * 0x01010101u;
  return pixels;
}
}  // namespace

Font::Font(const std::string& path)
    : path_(path), content_(Files::ReadAsset(path)), measure_(Open(kMeasure)), draw_(Open(kMeasure)) {
  int minX = 0, maxX = 0, minY = 0, maxY = 0, advance = 0;
  TTF_GlyphMetrics32(measure_.get(), 'H', &minX, &maxX, &minY, &maxY, &advance);
  capitalHeight_ = static_cast<float>(maxY) / kMeasure;
}

Font::Handle Font::Open(int size) const {
  if (!TTF_WasInit() && TTF_Init() != 0) throw std::runtime_error(std::string("no fonts: ") + TTF_GetError());
  Handle font(TTF_OpenFontRW(SDL_RWFromConstMem(content_.data(), static_cast<int>(content_.size())), 1, size),
              &TTF_CloseFont);
  if (!font) throw std::runtime_error(path_ + ": " + TTF_GetError());
  TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
  return font;
}

const Font& Font::SourceOf(char32_t letter) const {
  if (path_ == kFallback || TTF_GlyphIsProvided32(measure_.get(), letter)) return *this;
  const Font& fallback = *Asset<Font>(kFallback);
  return TTF_GlyphIsProvided32(fallback.measure_.get(), letter) ? fallback : *this;
}

float Font::Advance(char32_t letter) const {
  int minX = 0, maxX = 0, minY = 0, maxY = 0, advance = 0;
  TTF_GlyphMetrics32(SourceOf(letter).measure_.get(), letter, &minX, &maxX, &minY, &maxY, &advance);
  return static_cast<float>(advance) / kMeasure;
}
float Font::Kerning(char32_t left, char32_t right) const {
  const Font& source = SourceOf(left);
  if (&source != &SourceOf(right)) return 0;
  return static_cast<float>(TTF_GetFontKerningSizeGlyphs32(source.measure_.get(), left, right)) / kMeasure;
}

const Font::Glyph& Font::Picture(char32_t letter, int pixelSize, int outline) {
  const auto [found, isNew] = glyphs_.try_emplace({letter, pixelSize, outline});
  Glyph& glyph = found->second;
  if (!isNew) return glyph;
  TTF_Font* font = SourceOf(letter).draw_.get();
  TTF_SetFontSize(font, pixelSize);
  TTF_SetFontOutline(font, 0);
  int minX = 0, maxX = 0, minY = 0, maxY = 0, advance = 0;
  TTF_GlyphMetrics32(font, letter, &minX, &maxX, &minY, &maxY, &advance);
  TTF_SetFontOutline(font, outline);
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      TTF_RenderGlyph32_Blended(font, letter, {255, 255, 255, 255}), &SDL_FreeSurface);
  Pixels pixels = surface ? Cropped(*surface) : Pixels();
  if (pixels.IsEmpty()) return glyph;
  // An outline grows to all sides alike, so both pictures have the same centre.
  const Vec2 centre{static_cast<float>(minX + maxX) / 2, static_cast<float>(minY + maxY) / 2};
  glyph.offset = centre - Vec2{static_cast<float>(pixels.width), static_cast<float>(pixels.height)} / 2;
  glyph.texture = std::make_unique<Texture>(std::move(pixels));
  return glyph;
}
