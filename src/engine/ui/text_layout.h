#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/affine.h"
#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/ui/font.h"

class Painter;

ENUM(TextAlign, Left, Centre, Right)
ENUM(TextAnchor, Top, Middle, Bottom)

struct TextStyle {
  Asset<Font> font{"fonts/Dosis-ExtraBold.otf"};
  float size = 48;
  Color color;
  Color outlineColor{0x23 / 255.f, 0x2A / 255.f, 0x5C / 255.f, 1};
  float outline = 0;  // units around the letters
  float drop = 0;     // the outline once more, this far below
  float lineSpacing = 1;
  TextAlign align = TextAlign::Centre;
  TextAnchor anchor = TextAnchor::Middle;
  bool wrap = true;
  REFLECT(TextStyle, font, size, color, outlineColor, outline, drop, lineSpacing, align, anchor, wrap)
};

// Pictures that texts may name: settings/TextSprites.json.
struct TextSprites {
  std::map<std::string, Asset<Texture>> sprites;
  REFLECT(TextSprites, sprites)
};

// A marked-up text (see markup.h) set in lines, ready to draw as often as needed. The box is centred
// on the origin, y up; a width or height of 0 does not limit. Letters stand from left to right as
// given: a right-to-left text comes in the order in which it is seen.
class TextLayout {
 public:
  TextLayout() = default;
  TextLayout(std::string_view markup, const TextStyle& style, Vec2 box);

  Vec2 Size() const { return size_; }  // of what is set, without the box
  int LineCount() const { return lineCount_; }
  void Draw(Painter& painter, const Affine& place, Color tint = {}) const;
  std::string LinkAt(Vec2 point) const;    // the id of the link there, or ""
  Vec2 CaretAt(std::size_t letter) const;  // the pen before that letter, on its baseline
  std::size_t LetterAt(Vec2 point) const;  // the letter before which a tap there puts the caret

  // The largest size between the two, in whole steps, at which the text fits its box with no word cut.
  static float BestFit(std::string_view markup, TextStyle style, Vec2 box, float smallest, float largest);

 private:
  struct Letter {
    char32_t code = 0;
    const Texture* sprite = nullptr;
    Vec2 pen;  // on the baseline
    float advance = 0, size = 0, lift = 0;
    Color color;
    bool isUnderlined = false;
    int link = -1;
  };
  void StackMarks();
  void BreakLines(float width);
  void Place(Vec2 box);
  // One layer of the picture: the letters themselves, or their rim in one colour.
  struct Coat {
    Affine toPixels;
    float growth = 0;  // units around the letters
    Color color;
    bool isRim = false;
  };
  void DrawCoat(Painter& painter, const Coat& coat) const;
  void DrawLetter(Painter& painter, const Coat& coat, const Letter& letter, Color color) const;
  void DrawSprite(Painter& painter, const Coat& coat, const Letter& letter, Color color) const;
  void DrawUnderlines(Painter& painter, const Coat& coat) const;

  TextStyle style_;
  std::vector<Letter> letters_;
  std::vector<std::size_t> lineStarts_;
  std::vector<std::string> links_;
  Vec2 size_, start_;  // start_: the pen before the first letter
  int lineCount_ = 0;
  bool hasCutWord_ = false;
};
