#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/affine.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/reflect/enum.h"

class Font;
class Painter;

template <>
struct AssetLoader<Font> {
  static std::shared_ptr<Font> Load(const std::string& path);  // "fonts/Dosis-ExtraBold.otf"
};

ENUM(TextAlign, Left, Centre, Right)
ENUM(TextAnchor, Top, Middle, Bottom)

struct TextStyle {
  Asset<Font> font;
  float size = 48;  // units from one line to the next at spacing 1
  Color color;
  Color outlineColor{0x23 / 255.f, 0x2A / 255.f, 0x5C / 255.f, 1};
  float outline = 0;  // units; drawn around the letters
  float drop = 0;     // the outline once more, this far below
  float lineSpacing = 1;
  TextAlign align = TextAlign::Centre;
  TextAnchor anchor = TextAnchor::Middle;
  bool wrap = true;
  REFLECT(TextStyle, (font, .optional = true), size, color, outlineColor, outline, drop, lineSpacing, align, anchor,
          wrap)
};

// A text set in lines. Markup: <sprite name="coin">, <color=#RRGGBB>…</color>, <u>…</u>,
// <b>…</b>, <size=36>…</size>, <link="id">…</link>; anything else in brackets stands as written.
class TextLayout {
 public:
  // The box is centred on the origin, y up. A width or height of 0 does not limit.
  TextLayout(std::string_view markup, const TextStyle& style, Vec2 box);
  ~TextLayout();
  TextLayout(TextLayout&&) noexcept;
  TextLayout& operator=(TextLayout&&) noexcept;

  Vec2 Size() const;  // of what is set, without the box
  int LineCount() const;
  void Draw(Painter& painter, const Affine& place, Color tint = {}) const;
  std::string LinkAt(Vec2 point) const;       // the id of the link there, or ""
  Vec2 CaretAt(std::size_t character) const;  // its lower left corner; for input fields

  // The largest size between the two at which the text fits its box.
  static float BestFit(std::string_view markup, TextStyle style, Vec2 box, float smallest, float largest);

 private:
  struct Content;
  std::unique_ptr<Content> content_;
};
