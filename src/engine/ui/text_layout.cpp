#include "engine/ui/text_layout.h"

#include "engine/log.h"
#include "engine/platform/input.h"
#include "engine/render/painter.h"
#include "engine/ui/markup.h"

template struct RegisteredSettings<TextSprites>;

namespace {
constexpr float kLineHeight = 1.15f;  // from one baseline to the next, in sizes
constexpr float kSpriteHeight = 1.0f;

const Texture* SpriteOf(const std::string& name) {
  const auto& sprites = Asset<TextSprites>("settings/TextSprites.json")->sprites;
  const auto found = sprites.find(name);
  if (found != sprites.end()) return found->second.Get();
  LogWarning("a text names the unknown picture \"{}\"", name);
  return nullptr;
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
      letter.advance = letter.size * kSpriteHeight * letter.sprite->Size().x / letter.sprite->Size().y;
    } else if (letter.code != '\n') {
      letter.advance = font.Advance(letter.code) * letter.size;
      if (!letters_.empty() && letters_.back().code) {
        Letter& before = letters_.back();
        before.advance += font.Kerning(before.code, letter.code) * before.size;
      }
    }
    letters_.push_back(letter);
  }
  BreakLines(style_.wrap ? box.x : 0);
  Place(box);
}

void TextLayout::BreakLines(float width) {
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
    if (width > 0 && x + letter.advance > width + 0.01f && !IsSpace(letter.code) && i > lineStarts_.back()) {
      const std::size_t start = word > lineStarts_.back() ? word : i;  // a word wider than the line is cut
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
  const float lineHeight = style_.size * kLineHeight * style_.lineSpacing;
  const float capital = style_.font->CapitalHeight() * style_.size;
  size_ = {0, capital + lineHeight * static_cast<float>(lineCount_ - 1)};
  const float top = style_.anchor == TextAnchor::Top      ? box.y / 2
                    : style_.anchor == TextAnchor::Bottom ? size_.y - box.y / 2
                                                          : size_.y / 2;
  for (std::size_t line = 0; line < lineStarts_.size(); ++line) {
    const std::size_t end = line + 1 < lineStarts_.size() ? lineStarts_[line + 1] : letters_.size();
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

void TextLayout::DrawLetters(Painter& painter, const Affine& place, float outline, Color tint, bool ownColors) const {
  Font& font = *style_.font;
  const float ratio = Screen::Ratio();
  for (const Letter& letter : letters_) {
    const Color color = ownColors ? letter.color * tint : tint;
    if (letter.sprite) {
      if (!ownColors) continue;
      const float height = letter.size * kSpriteHeight, scale = height / letter.sprite->Size().y;
      const Vec2 corner = letter.pen + Vec2{0, (font.CapitalHeight() * letter.size - height) / 2};
      painter.Picture(
          *letter.sprite,
          place * Affine::Move(corner) * Affine::Stretch({scale, scale}) * Affine::Move(-letter.sprite->Area().min),
          color);
      continue;
    }
    if (ownColors && letter.isUnderlined) {
      const float y = letter.size * 0.12f, thick = letter.size * 0.06f;
      const Vec2 a = letter.pen - Vec2{0, y};
      const Vertex corners[] = {{place * a, color, {}},
                                {place * (a + Vec2{letter.advance, 0}), color, {}},
                                {place * (a + Vec2{letter.advance, -thick}), color, {}},
                                {place * (a + Vec2{0, -thick}), color, {}}};
      static constexpr int kIndices[] = {0, 1, 2, 0, 2, 3};
      painter.Mesh(nullptr, corners, kIndices);
    }
    if (IsSpace(letter.code)) continue;
    const int pixels = std::max(6, static_cast<int>(std::lround(letter.size * ratio)));
    const float scale = letter.size / static_cast<float>(pixels);
    const auto& glyph = font.Picture(letter.code, pixels,
                                     outline > 0 ? std::max(1, static_cast<int>(std::lround(outline / scale))) : 0);
    if (!glyph.texture) continue;
    painter.Picture(*glyph.texture,
                    place * Affine::Move(letter.pen + glyph.offset * scale) * Affine::Stretch({scale, scale}) *
                        Affine::Move(-glyph.texture->Area().min),
                    color);
  }
}

void TextLayout::Draw(Painter& painter, const Affine& place, Color tint) const {
  const Color rim = style_.outlineColor.WithAlpha(style_.outlineColor.a * tint.a);
  if (style_.drop > 0) DrawLetters(painter, place * Affine::Move({0, -style_.drop}), style_.outline, rim, false);
  if (style_.outline > 0) DrawLetters(painter, place, style_.outline, rim, false);
  DrawLetters(painter, place, 0, tint, true);
}

std::string TextLayout::LinkAt(Vec2 point) const {
  for (const Letter& letter : letters_) {
    const float height = letter.size * kLineHeight;
    const Rect box{letter.pen - Vec2{0, height * 0.3f}, letter.pen + Vec2{letter.advance, height * 0.8f}};
    if (letter.link >= 0 && box.Contains(point)) return links_[static_cast<std::size_t>(letter.link)];
  }
  return "";
}
Vec2 TextLayout::CaretAt(std::size_t letter) const {
  if (letters_.empty()) return start_;
  if (letter < letters_.size()) return letters_[letter].pen;
  return letters_.back().pen + Vec2{letters_.back().advance, 0};
}
std::size_t TextLayout::LetterAt(Vec2 point) const {
  std::size_t nearest = 0;
  for (std::size_t i = 1; i <= letters_.size(); ++i)
    if (Distance(CaretAt(i), point) < Distance(CaretAt(nearest), point)) nearest = i;
  return nearest;
}

float TextLayout::BestFit(std::string_view markup, TextStyle style, Vec2 box, float smallest, float largest) {
  const auto fits = [&](float size) {
    style.size = size;
    const Vec2 needed = TextLayout(markup, style, box).Size();
    return needed.x <= box.x + 0.01f && needed.y <= box.y + 0.01f;
  };
  if (fits(largest)) return largest;
  while (largest - smallest > 0.5f) {
    const float middle = (smallest + largest) / 2;
    (fits(middle) ? smallest : largest) = middle;
  }
  return smallest;
}
