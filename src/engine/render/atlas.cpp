#include "engine/render/atlas.h"

#include "engine/time/workers.h"

namespace {
constexpr int kPageSize = 2048;
constexpr int kBorder = 1;     // what smoothing reads beyond the edge
constexpr int kSmallest = 32;  // no half-size copies below this

// Every living texture, by atlasIndex; null where one has gone.
std::vector<Texture*>& Textures() {
  static std::vector<Texture*>& all = *std::make_unique<std::vector<Texture*>>().release();
  return all;
}
int pendingCount = 0;

Pixels WithBorder(const Pixels& pixels, bool repeatsSideways) {
  Pixels framed(pixels.width + 2 * kBorder, pixels.height + 2 * kBorder);
  for (int y = 0; y < framed.height; ++y) {
    const int fromY = std::clamp(y - kBorder, 0, pixels.height - 1);
    for (int x = 0; x < framed.width; ++x) {
      const int fromX = x - kBorder;
      framed.At(x, y) = pixels.At(
          repeatsSideways ? (fromX + pixels.width) % pixels.width : std::clamp(fromX, 0, pixels.width - 1), fromY);
    }
  }
  return framed;
}
}  // namespace

void Atlas::Add(Texture& texture) {
  auto& all = Textures();
  const auto free = std::ranges::find(all, nullptr);
  texture.atlasIndex = static_cast<int>(free - all.begin());
  if (free == all.end()) {
    all.push_back(&texture);
  } else {
    *free = &texture;
  }
  ++pendingCount;
}
void Atlas::Remove(Texture& texture) {
  Textures()[static_cast<std::size_t>(texture.atlasIndex)] = nullptr;
  texture.atlasIndex = Texture::kNowhere;
  ++pendingCount;  // Prepare forgets its place
}

Atlas::Atlas(SDL_Renderer& renderer) : renderer_(renderer) {}
Atlas::~Atlas() { Clear(); }

void Atlas::Clear() {
  pages_.clear();
  entries_.clear();
  Pixels white(4, 4);
  std::ranges::fill(white.data, 0xFFFFFFFF);
  white_ = Put(white, {{0, -4}, {4, 0}}, false);
  white_.corner += white_.perUnit * 2;  // its middle
}

void Atlas::Prepare(float pixelsPerUnit) {
  if (pixelsPerUnit != std::exchange(pixelsPerUnit_, pixelsPerUnit)) {
    Clear();
    pendingCount = 1;
  }
  if (std::exchange(pendingCount, 0) == 0) return;
  const auto& textures = Textures();
  entries_.resize(textures.size());
  std::vector<std::size_t> missing;
  for (std::size_t i = 0; i < textures.size(); ++i) {
    if (!textures[i])
      entries_[i] = {};
    else if (!entries_[i].isReady)
      missing.push_back(i);
  }
  struct Levels {
    Texture::Raster full;
    std::vector<Pixels> smaller;
  };
  std::vector<Levels> made(missing.size());
  Workers::ForEach(missing.size(), [&](std::size_t i) {
    made[i].full = textures[missing[i]]->Rasterise(pixelsPerUnit);
    const Pixels* last = &made[i].full.pixels;
    while (std::min(last->width, last->height) > kSmallest) last = &made[i].smaller.emplace_back(last->Half());
  });
  // The tallest first: shelves fill better.
  std::vector<std::size_t> order(missing.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, std::greater(), [&](std::size_t i) { return made[i].full.pixels.height; });
  for (const auto i : order) {
    Entry& entry = entries_[missing[i]];
    const auto& [pixels, area, repeats] = made[i].full;
    entry.isReady = true;
    if (pixels.IsEmpty()) continue;
    entry.pixelsPerUnit = static_cast<float>(pixels.width) / area.Width();
    entry.levels.push_back(Put(pixels, area, repeats));
    for (const auto& smaller : made[i].smaller) entry.levels.push_back(Put(smaller, area, repeats));
  }
}

Atlas::Page& Atlas::PageFor(int width, int height) {
  for (Page& page : pages_) {
    if (page.x + width > page.size) {  // a new shelf
      if (page.shelfBottom + height > page.size || width > page.size) continue;
      page.shelfTop = page.shelfBottom;
      page.x = 0;
    }
    if (page.shelfTop + height <= page.size) return page;
  }
  const int size = std::max({kPageSize, width, height});
  SDL_Texture* texture = SDL_CreateTexture(&renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, size, size);
  if (!texture) throw std::runtime_error(std::string("no memory for pictures: ") + SDL_GetError());
  SDL_SetTextureBlendMode(
      texture,
      SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                 SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
  return pages_.emplace_back(Page{{texture, &SDL_DestroyTexture}, size});
}

Atlas::Place Atlas::Put(const Pixels& pixels, const Rect& area, bool repeatsSideways) {
  const Pixels framed = WithBorder(pixels, repeatsSideways);
  Page& page = PageFor(framed.width, framed.height);
  const SDL_Rect where{page.x, page.shelfTop, framed.width, framed.height};
  SDL_UpdateTexture(page.texture.get(), &where, framed.data.data(), framed.width * 4);
  page.x += framed.width;
  page.shelfBottom = std::max(page.shelfBottom, page.shelfTop + framed.height);
  const auto size = static_cast<float>(page.size);
  return {page.texture.get(),
          area,
          Vec2{static_cast<float>(where.x + kBorder), static_cast<float>(where.y + kBorder)} / size,
          {static_cast<float>(pixels.width) / area.Width() / size,
           static_cast<float>(pixels.height) / area.Height() / size}};
}

const Atlas::Place* Atlas::Find(const Texture& texture, float pixelsPerUnit) {
  if (pendingCount) Prepare(pixelsPerUnit_);  // made during this frame, like letters
  const auto index = static_cast<std::size_t>(texture.atlasIndex);
  if (index >= entries_.size() || entries_[index].levels.empty()) return nullptr;
  const Entry& entry = entries_[index];
  std::size_t level = 0;
  for (float scale = entry.pixelsPerUnit; scale > pixelsPerUnit * 1.5f && level + 1 < entry.levels.size(); scale /= 2)
    ++level;
  return &entry.levels[level];
}
