/*
 * Measures letters at one large size and paints them at the sizes asked for. Advances and kernings
 * are kept as shares of the font size, so one measurement serves all sizes. Picture renders a
 * letter several times too large, merges it with its outline, averages it down and keeps the
 * texture in two sets that take turns. Both ways go through MeasureOf, which settles once which
 * font supplies a letter.
 */
#include "engine/ui/font.h"

#include "engine/platform/files.h"
#include "engine/platform/input.h"

namespace {
constexpr int kMeasure = 1000;  // the grid that most fonts are drawn on
// The current and the earlier set hold up to this many each, so up to 1200 pictures exist at a
// time.
constexpr std::size_t kMostGlyphs = 600;

// Letters are made this much larger, then averaged down.
int FinenessOf(float size) { return size < 50 ? 4 : 2; }

// Ours bring Cyrillic, Greek, Hebrew, Arabic and Thai. Other scripts, in players' names for example, come from the
// system if it has them.
constexpr const char* kFallbacks[] = {"fonts/Comfortaa-Bold.ttf", "fonts/DejaVuSans-Bold.ttf",
                                      "fonts/NotoSansThai-Bold.ttf",
                                      "/usr/share/fonts/truetype/noto/NotoSansDevanagari-Bold.ttf",
                                      "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"};

// Controls, joiners and direction marks: they neither show nor take room.
bool IsInvisible(char32_t letter) {
  return letter < ' ' || (letter >= 0x7F && letter < 0xA0) || (letter >= 0x200B && letter <= 0x200F) ||
         (letter >= 0x202A && letter <= 0x202E) || (letter >= 0x2060 && letter <= 0x206F) ||
         (letter >= 0xFE00 && letter <= 0xFE0F) || letter == 0xFEFF;
}

struct Metrics {
  int left = 0, right = 0, bottom = 0, top = 0, advance = 0;
};
Metrics MetricsOf(TTF_Font* font, char32_t letter) {
  Metrics m;
  TTF_GlyphMetrics32(font, letter, &m.left, &m.right, &m.bottom, &m.top, &m.advance);
  return m;
}

// How far a shaped text moves the pen. A blank at its end makes its size include the last advance.
int PenAfter(TTF_Font* font, std::initializer_list<char32_t> letters) {
  // Room for three letters and the closing zero. A unit has 16 bits, so callers must keep larger
  // letters out.
  std::array<Uint16, 4> text{};
  std::ranges::copy(letters, text.begin());
  int width = 0;
  TTF_SizeUNICODE(font, text.data(), &width, nullptr);
  // A first letter that reaches left of the pen widens the measured size by that much. With left
  // at -20 a width of 620 means the pen moved 600.
  return width + std::min(0, MetricsOf(font, *letters.begin()).left);
}

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
Surface Render(TTF_Font* font, char32_t letter) {  // one byte a pixel: how much of it is covered
  return {TTF_RenderGlyph32_Shaded(font, letter, {255, 255, 255, 255}, {0, 0, 0, 255}), &SDL_FreeSurface};
}
std::span<std::uint8_t> Row(const SDL_Surface& surface, int y) {
  // Rows may be padded, so they are pitch bytes apart, while only w of them are pixels.
  return {static_cast<std::uint8_t*>(surface.pixels) + static_cast<std::ptrdiff_t>(y) * surface.pitch,
          static_cast<std::size_t>(surface.w)};
}
// Lays the letter into its outline, keeping the stronger of both at each pixel. The outline must
// be larger by the border on every side. It is written to, though passed as const.
void Add(const SDL_Surface& inner, const SDL_Surface& outer, int border) {
  for (int y = 0; y < inner.h; ++y) {
    const auto from = Row(inner, y), to = Row(outer, y + border).subspan(static_cast<std::size_t>(border), from.size());
    std::ranges::transform(from, to, to.begin(), [](auto a, auto b) { return std::max(a, b); });
  }
}

// Rounds down below zero too, where plain division would round towards it: -1 / 4 gives -1, not 0.
// Otherwise the pixels on both sides of the pen would fall together. The divisor must be positive.
int FloorDivide(int a, int b) { return a >= 0 ? a / b : -((b - 1 - a) / b); }

// A pixel is the mean of its fineness × fineness fine ones; the pen stands on a corner of the pixels.
struct Reduced {
  Pixels pixels;
  Vec2 offset;  // from the pen to the lower left corner
};
Reduced Reduce(const SDL_Surface& fine, int fineness, int penX, int penY) {
  constexpr int kClear = 1;  // smooth edges when it is turned or scaled
  // Edges are counted in whole pixels from the pen, y downwards here; right and bottom are
  // exclusive.
  const int left = FloorDivide(-penX, fineness) - kClear, top = FloorDivide(-penY, fineness) - kClear;
  const int right = FloorDivide(fine.w - 1 - penX, fineness) + kClear + 1;
  const int bottom = FloorDivide(fine.h - 1 - penY, fineness) + kClear + 1;
  const int width = right - left;
  std::vector<int> sums(static_cast<std::size_t>(width * (bottom - top)));
  int first = bottom - top, last = -1;  // the rows that show something
  for (int y = 0; y < fine.h; ++y) {
    const auto row = Row(fine, y);
    const int target = FloorDivide(y - penY, fineness) - top;
    for (int x = 0; x < fine.w; ++x) {
      const int covered = row[static_cast<std::size_t>(x)];
      if (!covered) continue;
      sums[static_cast<std::size_t>(target * width + FloorDivide(x - penX, fineness) - left)] += covered;
      first = std::min(first, target);
      // Rows come from top to bottom, so the latest is the lowest.
      last = target;
    }
  }
  if (last < 0) return {};
  // Empty rows above and below are cut off but for the clear border; the width stays as it was.
  Pixels pixels(width, last - first + 1 + 2 * kClear);
  for (int y = first; y <= last; ++y)
    for (int x = 0; x < width; ++x) {
      const int at = y * width + x;
      // With fineness 4 a fully covered pixel sums to 16 × 255 = 4080, and 4080 / 16 is 255 again.
      const int alpha = sums[static_cast<std::size_t>(at)] / (fineness * fineness);
      // Copies the coverage into all four channels: 0x80 becomes 0x80808080, white already
      // multiplied by its alpha.
      pixels.At(x, y - first + kClear) = static_cast<std::uint32_t>(alpha) * 0x01010101u;
    }
  // Turns y upwards. If the lowest row shown is the one just above the baseline, the corner lies
  // at -1, for the clear row beneath.
  return {std::move(pixels), Vec2{static_cast<float>(left), static_cast<float>(-(top + last + 1 + kClear))}};
}
}  // namespace

// SDL reads the file from content_ without copying it, so content_ is declared before both
// handles: filled first and destroyed last. measure_ keeps its size for good; draw_ is resized for
// each picture.
Font::Font(const std::string& path)
    : path_(path),
      content_(Files::ReadAsset(path)),
      measure_(Open(kMeasure)),
      draw_(Open(kMeasure)),
      capitalHeight_(static_cast<float>(MetricsOf(measure_.get(), 'H').top) / kMeasure),
      resized_(Screen::resized.Subscribe([this] {
        // Compares the new ratio with the one just replaced. Clearing the sets ends every
        // reference that Picture has returned.
        if (Screen::Ratio() != std::exchange(ratio_, Screen::Ratio())) {
          glyphs_.clear();
          earlier_.clear();
        }
      })) {}

Font::Handle Font::Open(int size) const {
  if (!TTF_WasInit() && TTF_Init() != 0) throw std::runtime_error(std::string("no fonts: ") + TTF_GetError());
  // The 1 hands the stream to SDL_ttf, which closes it even when opening fails.
  Handle font(TTF_OpenFontRW(SDL_RWFromConstMem(content_.data(), static_cast<int>(content_.size())), 1, size),
              &TTF_CloseFont);
  if (!font) throw std::runtime_error(path_ + ": " + TTF_GetError());
  // Unhinted letters scale evenly, so measures taken at 1000 hold for other sizes.
  TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
  return font;
}

const Font& Font::SourceOf(char32_t letter) const {
  if (Has(letter)) return *this;
  for (const char* path : kFallbacks) {
    // Joining an absolute path to the folder gives the absolute path alone, so the system's fonts
    // are looked up where they are.
    if (!std::filesystem::exists(Files::AssetFolder() / path)) continue;
    const Font& fallback = *Asset<Font>(path);
    // Asks only whether the fallback itself has the letter, not for its own fallbacks, so the
    // search can't go in circles.
    if (fallback.Has(letter)) return fallback;
  }
  return *this;
}
const Font::Measure& Font::MeasureOf(char32_t letter) const {
  if (const auto found = measures_.find(letter); found != measures_.end()) return found->second;
  // Invisible letters keep this: no advance, and no search through the fallbacks.
  Measure measure{this, 0};
  if (!IsInvisible(letter)) {
    measure.source = &SourceOf(letter);
    measure.advance = static_cast<float>(MetricsOf(measure.source->measure_.get(), letter).advance) / kMeasure;
  }
  return measures_.emplace(letter, measure).first->second;
}

float Font::Kerning(char32_t left, char32_t right) const {
  // The new entry starts at 0 and stays so for pairs that leave early below, which are then known
  // as well.
  const auto [found, isNew] = kernings_.try_emplace(std::uint64_t{left} << 32 | right);
  if (!isNew) return found->second;
  // References into an unordered_map survive later insertions, so the first stays good while the
  // second is looked up.
  const Measure &a = MeasureOf(left), &b = MeasureOf(right);
  if (a.source != b.source || a.advance == 0 || b.advance == 0 || std::max(left, right) > 0xFFFF) return 0;
  TTF_Font* font = a.source->measure_.get();
  const int together = PenAfter(font, {left, right, ' '}), alone = PenAfter(font, {right, ' '});
  // What the left letter adds, less its own advance, is the kerning. With 1180 together, 600 alone
  // and an advance of 0.6 it is 0.58 - 0.6 = -0.02.
  return found->second = static_cast<float>(together - alone) / kMeasure - a.advance;
}

const Font::Glyph& Font::Picture(char32_t letter, float size, float outline, float penX) {
  const int fineness = FinenessOf(size);
  // Rounds to fine pixels, so that nearly equal requests share a picture: quarters of a pixel
  // below size 50, halves from there on. An outline of 1.3 at size 40 becomes 5 fine pixels, or
  // 1.25.
  const auto fine = [&](float pixels) { return static_cast<int>(std::lround(pixels * static_cast<float>(fineness))); };
  const int fineSize = std::max(fineness, fine(size)), fineOutline = fine(outline), finePen = fine(penX);
  const Glyphs::key_type key{letter, fineness, fineSize, fineOutline, finePen};
  if (const auto known = glyphs_.find(key); known != glyphs_.end()) return known->second;
  if (glyphs_.size() >= kMostGlyphs) earlier_ = std::exchange(glyphs_, {});
  // Moves the entry itself, so references to it stay valid. One left in the earlier set goes when
  // the current set is next full.
  if (auto known = earlier_.extract(key)) return glyphs_.insert(std::move(known)).position->second;
  // Entered before painting, so that blanks and letters that fail are remembered and not tried
  // again.
  Glyph& glyph = glyphs_[key];
  if (IsInvisible(letter)) return glyph;
  TTF_Font* font = MeasureOf(letter).source->draw_.get();
  TTF_SetFontSize(font, fineSize);
  // An earlier call may have left an outline set. The metrics and ascent below must be those of
  // the bare letter, as the border is added to them separately.
  TTF_SetFontOutline(font, 0);
  const Metrics metrics = MetricsOf(font, letter);
  const int ascent = TTF_FontAscent(font);
  auto surface = Render(font, letter);
  if (!surface) return glyph;
  if (fineOutline > 0) {
    TTF_SetFontOutline(font, fineOutline);
    auto edge = Render(font, letter);  // only a line along it
    if (!edge) return glyph;
    Add(*surface, *edge, fineOutline);
    surface = std::move(edge);
  }
  // The surface begins at the pen and the ascent, or where the letter reaches beyond them.
  auto [pixels, offset] = Reduce(*surface, fineness, fineOutline + std::max(0, -metrics.left) - finePen,
                                 fineOutline + std::max(ascent, metrics.top));
  if (pixels.IsEmpty()) return glyph;
  glyph.offset = offset;
  glyph.texture = std::make_unique<Texture>(std::move(pixels));
  return glyph;
}
