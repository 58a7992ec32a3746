#include "engine/render/atlas.h"

#include <malloc.h>

#include "engine/log.h"
#include "engine/time/workers.h"

namespace {
// No power of two, as the pages of large pictures: drivers that compile their drawing code for each kind of
// page then need one kind only.
constexpr int kPageSize = 2040;
constexpr int kBorder = 1;
constexpr int kSmallest = 32;  // no half-size copies below this
// Finer pictures would fill the graphics card's memory for little: a large screen smooths them.
constexpr float kFinest = 1;
constexpr int kFramesAtRest = 15;
constexpr int kLarge = 128 * 128;  // pixels
constexpr int kFramesKept = 120;   // a large picture that isn't drawn any more

// From this size on, memory comes from the system and goes back to it as soon as it is free.
constexpr int kPixels = 128 << 10;
void AskSystemFrom(int bytes) { mallopt(M_MMAP_THRESHOLD, bytes); }
// Drawing takes and frees some memory for each frame, and fresh memory costs a fifth of its time.
void KeepSmallBlocks() { mallopt(M_TRIM_THRESHOLD, 1 << 30); }

// Every texture by atlasIndex; null where one has gone. Places are not used again, so that an atlas
// never takes a new texture for an old one.
std::vector<Texture*>& Textures() {
  static std::vector<Texture*>& all = *std::make_unique<std::vector<Texture*>>().release();
  return all;
}

// A tile of scenery goes on in the next one: its first and last columns look nearly the same.
bool ClosesOnItself(const Pixels& pixels) {
  int difference = 0, visible = 0;
  for (int y = 0; y < pixels.height; ++y) {
    const auto first = pixels.At(0, y), last = pixels.At(pixels.width - 1, y);
    for (int shift = 0; shift < 32; shift += 8)
      difference += std::abs(static_cast<int>(first >> shift & 0xFF) - static_cast<int>(last >> shift & 0xFF));
    visible += static_cast<int>((first >> 24) + (last >> 24));
  }
  return difference * 20 < visible;
}

// With what smoothing sees beyond the edges: the edges once more, or for a tile its other side.
Pixels WithBorder(const Pixels& pixels, bool isTile) {
  Pixels framed(pixels.width + 2 * kBorder, pixels.height + 2 * kBorder);
  for (int y = 0; y < framed.height; ++y) {
    const auto* row = &pixels.data[static_cast<std::size_t>(std::clamp(y - kBorder, 0, pixels.height - 1)) *
                                   static_cast<std::size_t>(pixels.width)];
    const auto first = row[0], last = row[pixels.width - 1];
    framed.At(0, y) = isTile ? last : first;
    std::copy_n(row, pixels.width, &framed.At(kBorder, y));
    framed.At(framed.width - 1, y) = isTile ? first : last;
  }
  return framed;
}

// Where a picture lies whose border starts at `corner`.
Atlas::Place PlaceOn(SDL_Texture* page, Vec2 pageSize, Vec2 corner, const Rect& area, float pixelsPerUnit) {
  const Vec2 pixel{1 / pageSize.x, 1 / pageSize.y};
  return {page, area, (corner + Vec2{kBorder, kBorder}) * pixel, pixel * pixelsPerUnit};
}

struct FramedCopy {  // one of the two
  Pixels small;
  PackedPixels large;
};
struct Copies {
  Rect area;
  float pixelsPerUnit = 1;         // of the first
  std::vector<FramedCopy> framed;  // each half as large as the one before; none when nothing is visible

  void Add(Pixels pixels) {
    if (pixels.width * pixels.height < kLarge)
      framed.push_back({std::move(pixels), {}});
    else
      framed.push_back({{}, PackedPixels(pixels)});
  }
};
Copies MakeCopies(const Texture::Source& source, float pixelsPerUnit) {
  auto [pixels, area] = source.Rasterise(pixelsPerUnit);
  if (pixels.IsEmpty()) return {};
  const bool isTile = ClosesOnItself(pixels);
  Copies copies{area, static_cast<float>(pixels.width) / area.Width(), {}};
  copies.Add(WithBorder(pixels, isTile));
  while (std::min(pixels.width, pixels.height) > kSmallest) {
    pixels = pixels.Half();
    copies.Add(WithBorder(pixels, isTile));
  }
  return copies;
}
}  // namespace

// The pixels of one texture, made by whoever comes first: the background, or the frame that shows them.
class Atlas::Making {
 public:
  Making(std::shared_ptr<const Texture::Source> source, float pixelsPerUnit)
      : source_(std::move(source)), pixelsPerUnit_(pixelsPerUnit) {}
  Copies& Made() {
    std::call_once(once_, [this] {
      try {
        copies_ = MakeCopies(*source_, pixelsPerUnit_);
      } catch (const std::exception& e) {
        LogError("a picture stays invisible: {}", e.what());
      }
    });
    return copies_;
  }
  float Area() const { return source_->area.Width() * source_->area.Height(); }
  bool IsDrawing() const { return source_->drawing != nullptr; }

 private:
  std::shared_ptr<const Texture::Source> source_;
  float pixelsPerUnit_;
  std::once_flag once_;
  Copies copies_;
};

void Atlas::Add(Texture& texture) {
  texture.atlasIndex = static_cast<int>(Textures().size());
  Textures().push_back(&texture);
}
void Atlas::Remove(Texture& texture) {
  Textures()[static_cast<std::size_t>(texture.atlasIndex)] = nullptr;
  texture.atlasIndex = Texture::kNowhere;
}

Atlas::Atlas(SDL_Renderer& renderer) : renderer_(renderer) {
  AskSystemFrom(kPixels);
  KeepSmallBlocks();
}
Atlas::~Atlas() = default;

void Atlas::Clear() {
  shelves_.clear();
  pages_.clear();
  entries_.clear();
  Pixels white(4, 4);
  std::ranges::fill(white.data, 0xFFFFFFFF);
  white_ = Put(white, {{0, -2}, {2, 0}}, 1).place;
  white_.corner += white_.perUnit;  // its middle
}

void Atlas::Prepare(float pixelsPerUnit, const std::function<void()>& draw) {
  framesAtRest_ = std::exchange(asked_, pixelsPerUnit) == pixelsPerUnit ? framesAtRest_ + 1 : 0;
  // While the player drags the window's edge, the old pixels do. Even where they are as fine as can be, the
  // letters of each size since then have taken up room.
  if (pixelsPerUnit != madeFor_ && (pages_.empty() || framesAtRest_ >= kFramesAtRest)) {
    madeFor_ = pixelsPerUnit;
    pixelsPerUnit_ = std::min(pixelsPerUnit, kFinest);
    Clear();
  }
  if (++frame_ % kFramesKept == 0) PutAwayWhatRests();
  const auto first = entries_.size();
  AddNew();
  const auto isDrawing = [](const Entry& entry) { return entry.making && entry.making->IsDrawing(); };
  if (std::none_of(entries_.begin() + static_cast<std::ptrdiff_t>(first), entries_.end(), isDrawing)) return;
  if (draw) {
    std::vector<std::size_t> wanted;
    wanted_ = &wanted;
    draw();
    wanted_ = nullptr;
    AskSystemFrom(256 * kPixels);  // quicker while so much comes and goes
    Make(std::move(wanted));
    AskSystemFrom(kPixels);
  }
  MakeInBackground(first);
}

void Atlas::AddNew() {
  const auto& textures = Textures();
  for (std::size_t i = entries_.size(); i < textures.size(); ++i) {
    Entry& entry = entries_.emplace_back();
    if (textures[i]) entry.making = std::make_shared<Making>(textures[i]->GetSource(), pixelsPerUnit_);
  }
}

void Atlas::MakeInBackground(std::size_t first) {
  struct Queue {
    std::vector<std::weak_ptr<Making>> all;  // gone when nobody wants them any more
    std::atomic<std::size_t> next = 0;
    std::atomic<unsigned> finished = 0;
  };
  const auto queue = std::make_shared<Queue>();
  for (std::size_t i = first; i < entries_.size(); ++i)
    if (entries_[i].making) queue->all.push_back(entries_[i].making);
  const unsigned threads = std::min(4u, Workers::Count() / 2);  // sounds and messages need some too
  for (unsigned i = 0; i < threads; ++i)
    Workers::Run([queue, threads] {
      for (std::size_t next = queue->next++; next < queue->all.size(); next = queue->next++)
        if (const auto making = queue->all[next].lock()) making->Made();
      if (++queue->finished == threads) malloc_trim(0);
    });
}

void Atlas::Make(std::vector<std::size_t> wanted) {
  std::ranges::sort(wanted);
  wanted.erase(std::ranges::unique(wanted).begin(), wanted.end());
  // The largest first, so that no core is left with one at the end.
  std::ranges::stable_sort(wanted, std::greater(), [&](std::size_t i) { return entries_[i].making->Area(); });
  Workers::ForEach(wanted.size(), [&](std::size_t i) { entries_[wanted[i]].making->Made(); });

  struct Item {
    const Pixels* framed;
    const Rect* area;
    float pixelsPerUnit;
    Copy* copy;
  };
  std::vector<Item> items;
  for (const auto i : wanted) {
    Entry& entry = entries_[i];
    auto& [area, finest, framed] = entry.making->Made();
    entry.pixelsPerUnit = finest;
    entry.copies.resize(framed.size());
    float scale = finest;
    for (std::size_t level = 0; level < framed.size(); ++level, scale /= 2) {
      Copy& copy = entry.copies[level];
      copy.large = std::move(framed[level].large);
      if (copy.large.IsEmpty())
        items.push_back({&framed[level].small, &area, scale, &copy});
      else
        copy.place = PlaceOn(nullptr, copy.large.Size(), {}, area, scale);
    }
  }
  // The tallest first: shelves fill better.
  std::ranges::stable_sort(items, std::greater(), [](const Item& item) { return item.framed->height; });
  for (const auto& [framed, area, scale, copy] : items) *copy = Put(*framed, *area, scale);
  for (const auto i : wanted) entries_[i].making.reset();
}

std::optional<int> Atlas::Shelf::RoomFor(int width) const {
  int left = 0;
  for (const auto& [start, end] : pictures) {
    if (start - left >= width) return left;
    left = end;
  }
  return pageSize - left >= width ? std::optional(left) : std::nullopt;
}
Atlas::Spot Atlas::Reserve(int width, int height) {
  Shelf* lowest = nullptr;  // that is high enough
  int left = 0;
  for (Shelf& shelf : shelves_) {
    if (shelf.height < height || (lowest && shelf.height >= lowest->height)) continue;
    if (const auto room = shelf.RoomFor(width)) {
      lowest = &shelf;
      left = *room;
    }
  }
  if (!lowest) {
    auto page = std::ranges::find_if(pages_, [&](const Page& one) { return one.left >= height && one.size >= width; });
    if (page == pages_.end()) page = AddPage(std::max({kPageSize, width, height}));
    page->left -= height;
    lowest =
        &shelves_.emplace_back(Shelf{page->texture.get(), page->size, page->size - page->left - height, height, {}});
  }
  const Span span{left, left + width};
  lowest->pictures.insert(std::ranges::lower_bound(lowest->pictures, span), span);
  return {static_cast<std::size_t>(lowest - shelves_.data()), span};
}
std::vector<Atlas::Page>::iterator Atlas::AddPage(int size) {
  return pages_.insert(pages_.end(), Page{MakePage(size, size), size, size});
}
Atlas::TexturePtr Atlas::MakePage(int width, int height) {
  TexturePtr page(SDL_CreateTexture(&renderer_, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height),
                  &SDL_DestroyTexture);
  if (!page) throw std::runtime_error(std::string("no memory for pictures: ") + SDL_GetError());
  SDL_SetTextureBlendMode(
      page.get(),
      SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                 SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
  return page;
}

Atlas::Copy Atlas::Put(const Pixels& framed, const Rect& area, float pixelsPerUnit) {
  const Spot spot = Reserve(framed.width, framed.height);
  const Shelf& shelf = shelves_[spot.shelf];
  const SDL_Rect where{spot.span.first, shelf.top, framed.width, framed.height};
  SDL_UpdateTexture(shelf.page, &where, framed.data.data(), framed.width * 4);
  const auto size = static_cast<float>(shelf.pageSize);
  const Vec2 corner{static_cast<float>(where.x), static_cast<float>(where.y)};
  return {.place = PlaceOn(shelf.page, {size, size}, corner, area, pixelsPerUnit), .spot = spot};
}

void Atlas::Unpack(Copy& copy) {
  const Pixels framed = copy.large.Unpack();
  copy.page = MakePage(framed.width, framed.height);
  copy.place.page = copy.page.get();
  SDL_UpdateTexture(copy.place.page, nullptr, framed.data.data(), framed.width * 4);
}
void Atlas::PutAwayWhatRests() {
  for (std::size_t i = 0; i < entries_.size(); ++i) {
    if (!Textures()[i]) {
      for (const Copy& copy : entries_[i].copies)
        if (copy.spot) std::erase(shelves_[copy.spot->shelf].pictures, copy.spot->span);
      entries_[i] = {};
    }
    for (Copy& copy : entries_[i].copies) {
      if (!copy.page || copy.lastDrawn > frame_ - kFramesKept) continue;
      copy.page.reset();
      copy.place.page = nullptr;
    }
  }
}

const Atlas::Place* Atlas::Find(const Texture& texture, float pixelsPerUnit) {
  AddNew();  // made during this frame, like letters
  const auto index = static_cast<std::size_t>(texture.atlasIndex);
  Entry& entry = entries_[index];
  if (wanted_) {
    if (entry.making) wanted_->push_back(index);
    return nullptr;
  }
  if (entry.making) Make({index});
  if (entry.copies.empty()) return nullptr;
  std::size_t level = 0;
  for (float scale = entry.pixelsPerUnit; scale > pixelsPerUnit * 1.5f && level + 1 < entry.copies.size(); scale /= 2)
    ++level;
  Copy& copy = entry.copies[level];
  copy.lastDrawn = frame_;
  if (!copy.place.page) Unpack(copy);
  return &copy.place;
}
