/*
 * Sets a marked-up text once and draws it from the stored letters. The constructor measures each
 * letter, then StackMarks lifts Thai marks, BreakLines fills lineStarts_ and Place gives every
 * letter its pen; each step needs the one before, apart from the lifts, which only drawing uses.
 * Draw lays coats over each other from the drop up to the letters, while links and carets are
 * found from the same pens. BestFit builds trial layouts and asks for their size and cut words.
 */
#include "engine/ui/text_layout.h"

#include "engine/log.h"
#include "engine/platform/input.h"
#include "engine/render/painter.h"
#include "engine/ui/markup.h"

template struct RegisteredSettings<TextSprites>;

namespace {
constexpr float kLineHeight = 1.15f;  // from one baseline to the next, in sizes
constexpr float kSpriteHeight = 1.0f;

// An unknown name gives null, and the constructor then leaves the picture out without keeping room
// for it.
const Texture* SpriteOf(const std::string& name) {
  const auto& sprites = Asset<TextSprites>("settings/TextSprites.json")->sprites;
  const auto found = sprites.find(name);
  if (found != sprites.end()) return found->second.Get();
  LogWarning("a text names the unknown picture \"{}\"", name);
  return nullptr;
}
// Big outlined letters are bolder all around, by this share of their size.
constexpr float kBig = 100, kAddedWeight = 0.015f;
constexpr float kUnderlineDepth = 0.12f, kUnderlineWidth = 0.06f;

// Neither turned nor scaled against the screen.
bool IsStraight(const Affine& toPixels) {
  // Half a percent of the ratio is let through, so rounding in the transforms doesn't cost a text
  // its crisp letters.
  const float ratio = Screen::Ratio(), tolerance = ratio * 0.005f;
  return (toPixels.x - Vec2{ratio, 0}).Length() < tolerance && (toPixels.y - Vec2{0, ratio}).Length() < tolerance;
}
bool IsSpace(char32_t letter) { return letter == ' ' || letter == '\n'; }
}  // namespace

TextLayout::TextLayout(std::string_view markup, const TextStyle& style, Vec2 box) : style_(style) {
  auto parsed = Markup::Parse(markup);
  links_ = std::move(parsed.links);
  const Font& font = *style_.font;
  for (const auto& item : parsed.items) {
    Letter letter{.code = item.letter,
                  .size = item.size.value_or(style_.size),
                  .color = item.color.value_or(style_.color),
                  .isUnderlined = item.isUnderlined,
                  .link = item.link};
    if (!item.sprite.empty()) {
      letter.sprite = SpriteOf(item.sprite);
      if (!letter.sprite) continue;
      letter.color = {};
      // Keeps the picture's proportions: one of 100 by 50 in a text of size 40 is 40 high and 80
      // wide.
      letter.advance = letter.size * kSpriteHeight * letter.sprite->Size().x / letter.sprite->Size().y;
    } else if (letter.code != '\n') {
      letter.advance = font.Advance(letter.code) * letter.size;
      if (!letters_.empty() && letters_.back().code) {
        Letter& before = letters_.back();
        // Kerning goes into the advance of the letter before, so breaking and placing lines only
        // have to add up advances.
        before.advance += font.Kerning(before.code, letter.code) * before.size;
      }
    }
    letters_.push_back(letter);
  }
  StackMarks();
  // A width of 0 breaks at newlines alone.
  BreakLines(style_.wrap ? box.x : 0);
  Place(box);
}

// Thai puts marks of tone above the letter, or above the vowel that stands there already.
void TextLayout::StackMarks() {
  constexpr float kLift = 0.19f;
  constexpr std::u32string_view kVowels = U"\u0e31\u0e34\u0e35\u0e36\u0e37\u0e47\u0e4d";
  constexpr char32_t kSaraAm = 0xE33;  // its ring reaches back over the letter before it
  for (std::size_t i = 1; i < letters_.size(); ++i) {
    Letter& letter = letters_[i];
    if (letter.code < 0xE48 || letter.code > 0xE4C) continue;
    // The ring belongs to the letter after the mark, so looking back isn't enough here.
    const bool isAboveRing = i + 1 < letters_.size() && letters_[i + 1].code == kSaraAm;
    if (isAboveRing || kVowels.find(letters_[i - 1].code) != kVowels.npos) letter.lift = kLift * letter.size;
  }
}

void TextLayout::BreakLines(float width) {
  // Even an empty text has one line, which gives Place a start_ for the caret.
  lineStarts_ = {0};
  float x = 0;
  std::size_t word = 0;  // where the current one begins
  for (std::size_t i = 0; i < letters_.size(); ++i) {
    const Letter& letter = letters_[i];
    if (letter.code == '\n') {
      lineStarts_.push_back(i + 1);
      word = i + 1;
      x = 0;
      continue;
    }
    // A blank may hang over the edge, and a line takes at least one letter however narrow the box.
    // The 0.01 keeps a text that fits exactly from breaking through rounding.
    if (width > 0 && x + letter.advance > width + 0.01f && !IsSpace(letter.code) && i > lineStarts_.back()) {
      // With letters 10 wide and a width of 45, "ab cde" overflows at d: the word began at 3, so
      // the new line starts there and x begins again with the 10 of c.
      const std::size_t start = word > lineStarts_.back() ? word : i;  // a word wider than the line is cut
      // start is also i when a new word begins right here; the blank before it tells that from a
      // cut.
      hasCutWord_ |= start == i && letters_[i - 1].code != ' ';
      lineStarts_.push_back(start);
      x = 0;
      for (std::size_t k = start; k < i; ++k) x += letters_[k].advance;
    }
    x += letter.advance;
    if (letter.code == ' ') word = i + 1;
  }
  lineCount_ = static_cast<int>(lineStarts_.size());
}

// Capitals and figures stand in the middle: a block reaches from the first line's capitals to the
// last baseline.
void TextLayout::Place(Vec2 box) {
  // Lines keep the style's distance, whatever size the markup gives single letters.
  const float lineHeight = style_.size * kLineHeight * style_.lineSpacing;
  const float capital = style_.font->CapitalHeight() * style_.size;
  size_ = {0, capital + lineHeight * static_cast<float>(lineCount_ - 1)};
  // The upper edge of the first line's capitals. For Bottom this puts the last baseline on the
  // box's lower edge.
  const float top = style_.anchor == TextAnchor::Top      ? box.y / 2
                    : style_.anchor == TextAnchor::Bottom ? size_.y - box.y / 2
                                                          : size_.y / 2;
  for (std::size_t line = 0; line < lineStarts_.size(); ++line) {
    const std::size_t end = line + 1 < lineStarts_.size() ? lineStarts_[line + 1] : letters_.size();
    // Blanks at the end don't count for the width, or centred lines would sit off the middle. They
    // still get a pen below, for the caret.
    std::size_t last = end;
    while (last > lineStarts_[line] && IsSpace(letters_[last - 1].code)) --last;
    float width = 0;
    for (std::size_t i = lineStarts_[line]; i < last; ++i) width += letters_[i].advance;
    size_.x = std::max(size_.x, width);
    Vec2 pen{style_.align == TextAlign::Left    ? -box.x / 2
             : style_.align == TextAlign::Right ? box.x / 2 - width
                                                : -width / 2,
             top - capital - lineHeight * static_cast<float>(line)};
    if (line == 0) start_ = pen;
    for (std::size_t i = lineStarts_[line]; i < end; ++i) {
      letters_[i].pen = pen;
      pen.x += letters_[i].advance;
    }
  }
}

void TextLayout::Draw(Painter& painter, const Affine& place, Color tint) const {
  const Affine view = painter.View();
  painter.SetView({});  // pixels: letters on whole ones are crisp
  const Affine toPixels = view * place;
  // A rim fades before its letters, which it would shine through.
  const Color rim = style_.outlineColor.WithAlpha(style_.outlineColor.a * tint.a * tint.a * painter.Opacity());
  // An outlined text of size 120 grows by 1.8 units. The rim grows by the same, so as much of it
  // shows as before.
  const float weight = style_.outline > 0 && style_.size >= kBig ? style_.size * kAddedWeight : 0;
  const float outer = style_.outline + weight;
  // From back to front: the shifted rim, the rim, then the letters. All rims come before any
  // letter, so none covers its neighbour.
  if (style_.drop > 0) DrawCoat(painter, {toPixels * Affine::Move({0, -style_.drop}), outer, rim, true});
  if (style_.outline > 0) DrawCoat(painter, {toPixels, outer, rim, true});
  DrawCoat(painter, {toPixels, weight, tint, false});
  painter.SetView(view);
}

void TextLayout::DrawCoat(Painter& painter, const Coat& coat) const {
  if (!coat.isRim) DrawUnderlines(painter, coat);  // a rim around a line looks like a box
  for (const Letter& letter : letters_) {
    const Color color = coat.isRim ? coat.color : letter.color * coat.color;
    if (letter.sprite && !coat.isRim) DrawSprite(painter, coat, letter, color);
    if (!letter.sprite && !IsSpace(letter.code)) DrawLetter(painter, coat, letter, color);
  }
}

void TextLayout::DrawLetter(Painter& painter, const Coat& coat, const Letter& letter, Color color) const {
  const float ratio = Screen::Ratio();
  const bool isStraight = IsStraight(coat.toPixels);
  Vec2 pen = coat.toPixels * (letter.pen + Vec2{0, letter.lift});
  float beyondPixel = 0;
  if (isStraight) {
    // Across, letters stand on quarter pixels, which the glyph's picture takes in: 10.3 becomes
    // pixel 10 and 0.25 beyond. Upwards they stand on whole ones, so a line keeps one baseline.
    const float x = std::round(pen.x * 4) / 4;
    pen = {std::floor(x), std::round(pen.y)};
    beyondPixel = x - pen.x;
  }
  const auto& glyph = style_.font->Picture(letter.code, letter.size * ratio, coat.growth * ratio, beyondPixel);
  if (!glyph.texture) return;
  // The glyph's picture is already in pixels. A straight one is drawn as it is; otherwise the
  // ratio within toPixels has to be taken out again.
  Affine place = isStraight ? Affine() : coat.toPixels * Affine::Stretch({1 / ratio, 1 / ratio});
  place.offset = pen;
  painter.Picture(*glyph.texture, place * Affine::Move(glyph.offset - glyph.texture->Area().min), color);
}

void TextLayout::DrawSprite(Painter& painter, const Coat& coat, const Letter& letter, Color color) const {
  const float height = letter.size * kSpriteHeight, scale = height / letter.sprite->Size().y;
  // Centred on half the height of the capitals: with capitals of 28 and a picture of 40 it starts
  // 6 below the baseline.
  const Vec2 corner = letter.pen + Vec2{0, (style_.font->CapitalHeight() * letter.size - height) / 2};
  painter.Picture(
      *letter.sprite,
      coat.toPixels * Affine::Move(corner) * Affine::Stretch({scale, scale}) * Affine::Move(-letter.sprite->Area().min),
      color);
}

// One line below each run of letters; blanks at its end, as at a line's end, have none.
void TextLayout::DrawUnderlines(Painter& painter, const Coat& coat) const {
  const bool isStraight = IsStraight(coat.toPixels);
  const auto belongs = [](const Letter& a, const Letter& b) {
    return b.isUnderlined && a.pen.y == b.pen.y && a.color == b.color && a.size == b.size;
  };
  for (auto first = letters_.begin(); first != letters_.end();) {
    // The first letter is tested against itself, so one without underline gives an empty run and
    // is stepped over. A new line, colour or size ends a run.
    const auto end = std::find_if_not(first, letters_.end(), [&](const Letter& l) { return belongs(*first, l); });
    if (end == first) {
      ++first;
      continue;
    }
    auto last = end - 1;
    while (last != first && IsSpace(last->code)) --last;
    const float top = first->pen.y - first->size * kUnderlineDepth;
    const Rect line =
        Rect{{first->pen.x, top - first->size * kUnderlineWidth}, {last->pen.x + last->advance, top}}.Grown(
            coat.growth);
    // The upper edge goes onto a whole pixel and the rest moves with it, so the thickness stays.
    const float y = (coat.toPixels * line.max).y;
    const Vec2 ontoPixel{0, isStraight ? std::round(y) - y : 0};
    std::array<Vertex, 4> corners;
    std::ranges::transform(std::array{line.min, Vec2{line.max.x, line.min.y}, line.max, Vec2{line.min.x, line.max.y}},
                           corners.begin(), [&](Vec2 corner) {
                             return Vertex{coat.toPixels * corner + ontoPixel, first->color * coat.color, {}};
                           });
    static constexpr int kIndices[] = {0, 1, 2, 0, 2, 3};
    painter.Mesh(nullptr, corners, kIndices);
    first = end;
  }
}

std::string TextLayout::LinkAt(Vec2 point) const {
  for (const Letter& letter : letters_) {
    const float height = letter.size * kLineHeight;
    // The point is in the layout's own units, as the pens are. At size 40 a letter can be hit from
    // 13.8 below its baseline to 36.8 above.
    const Rect box{letter.pen - Vec2{0, height * 0.3f}, letter.pen + Vec2{letter.advance, height * 0.8f}};
    if (letter.link >= 0 && box.Contains(point)) return links_[static_cast<std::size_t>(letter.link)];
  }
  return "";
}
Vec2 TextLayout::CaretAt(std::size_t letter) const {
  if (letters_.empty()) return start_;
  if (letter < letters_.size()) return letters_[letter].pen;
  // An index past the end stands behind the last letter.
  return letters_.back().pen + Vec2{letters_.back().advance, 0};
}
std::size_t TextLayout::LetterAt(Vec2 point) const {
  std::size_t nearest = 0;
  // Runs up to and including the place behind the last letter; of two equally near, the earlier
  // stays.
  for (std::size_t i = 1; i <= letters_.size(); ++i)
    if (Distance(CaretAt(i), point) < Distance(CaretAt(nearest), point)) nearest = i;
  return nearest;
}

float TextLayout::BestFit(std::string_view markup, TextStyle style, Vec2 box, float smallest, float largest) {
  const auto fits = [&](float size) {
    style.size = size;
    const TextLayout layout(markup, style, box);
    // A side of 0 doesn't limit, as in the layout itself.
    const auto isWithin = [](float needed, float given) { return given <= 0 || needed <= given + 0.01f; };
    return isWithin(layout.size_.x, box.x) && isWithin(layout.size_.y, box.y) && !layout.hasCutWord_;
  };
  if (fits(largest)) return largest;
  // From 48 down to 40 the steps are 1 to 7, for sizes 47 to 41. The smallest is returned untried,
  // so it may still not fit.
  const auto steps = std::views::iota(1, std::max(1, static_cast<int>(std::ceil(largest - smallest))));
  // Halves the steps instead of trying each, since every try sets the whole text. This counts on a
  // text that fits at one size fitting at the smaller ones too.
  const auto step = std::ranges::partition_point(steps, [&](int s) { return !fits(largest - static_cast<float>(s)); });
  return step == steps.end() ? smallest : largest - static_cast<float>(*step);
}
