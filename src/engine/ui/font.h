#pragma once
#include <SDL_ttf.h>

#include <map>
#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/render/texture.h"

// A typeface: its measures without a window, and the pictures of its letters in the window's
// resolution. Letters it lacks come from the fallback font.
class Font {
 public:
  explicit Font(const std::string& path);

  // In shares of the font's size.
  float Advance(char32_t letter) const;
  float Kerning(char32_t left, char32_t right) const;
  float CapitalHeight() const { return capitalHeight_; }

  struct Glyph {
    std::unique_ptr<Texture> texture;  // null for a blank
    Vec2 offset;                       // pixels from the pen on the baseline to the picture's lower left corner
  };
  const Glyph& Picture(char32_t letter, int pixelSize, int outline);

 private:
  using Handle = std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>;
  Handle Open(int size) const;
  const Font& SourceOf(char32_t letter) const;  // this one or the fallback

  std::string path_, content_;
  Handle measure_, draw_;
  float capitalHeight_ = 0;
  std::map<std::tuple<char32_t, int, int>, Glyph> glyphs_;
};

template <>
struct AssetLoader<Font> {
  static std::shared_ptr<Font> Load(const std::string& path) { return std::make_shared<Font>(path); }
};
