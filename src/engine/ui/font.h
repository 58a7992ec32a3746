#pragma once
#include <SDL_ttf.h>

#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/assets/asset.h"
#include "engine/render/texture.h"
#include "engine/scene/event.h"

// A typeface: its measures without a window, and the pictures of its letters in the window's
// resolution. Letters it lacks come from the fallback fonts.
class Font {
 public:
  explicit Font(const std::string& path);

  // In shares of the font's size.
  float Advance(char32_t letter) const { return MeasureOf(letter).advance; }
  float Kerning(char32_t left, char32_t right) const;
  float CapitalHeight() const { return capitalHeight_; }

  struct Glyph {
    std::unique_ptr<Texture> texture;  // null for a blank
    Vec2 offset;                       // from the pen on the baseline to the picture's lower left corner
  };
  // In pixels; `outline` makes the letter that much thicker all around. Size, outline and the pen's distance from a
  // whole pixel (0 to 1) are exact to a quarter.
  const Glyph& Picture(char32_t letter, float size, float outline, float penX);

 private:
  using Handle = std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>;
  struct Measure {
    const Font* source;  // this font or the fallback
    float advance;
  };
  Handle Open(int size) const;
  bool Has(char32_t letter) const { return TTF_GlyphIsProvided32(measure_.get(), letter); }
  const Font& SourceOf(char32_t letter) const;
  const Measure& MeasureOf(char32_t letter) const;

  std::string path_, content_;
  Handle measure_, draw_;
  float capitalHeight_ = 0;
  mutable std::unordered_map<char32_t, Measure> measures_;
  mutable std::unordered_map<std::uint64_t, float> kernings_;  // by both letters
  using Glyphs = std::map<std::tuple<char32_t, int, int, int, int>, Glyph>;
  Glyphs glyphs_, earlier_;  // a full set becomes the earlier one; what isn't drawn again until the next is full goes
  float ratio_ = 0;          // of the window they were made for
  Subscription resized_;
};

template <>
struct AssetLoader<Font> {
  static std::shared_ptr<Font> Load(const std::string& path) { return std::make_shared<Font>(path); }
};
