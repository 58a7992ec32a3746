/*
 * Turns the drawing calls of one frame into textured triangles and sends them to an SDL renderer.
 * Display owns the window, renderer, atlas and painter, and Draw hands the painter to a callback.
 * The painter looks up each texture's place on an atlas page and gathers triangles until the page
 * or the clip changes, the batch grows too long, or Display flushes it. A frame is therefore
 * complete only after Draw and then Present or Read, which send the last batch.
 */
#include "engine/render/display.h"

#include "engine/platform/input.h"
#include "engine/render/atlas.h"

namespace {
// Out-of-range shares are clamped before rounding, so the cast can't wrap; 0.5 becomes 128.
std::uint8_t Byte(float share) { return static_cast<std::uint8_t>(std::lround(Clamp01(share) * 255)); }
}  // namespace

class Display::FramePainter : public Painter {
 public:
  FramePainter(SDL_Renderer& renderer, Atlas& atlas) : renderer_(renderer), atlas_(atlas) {}

  // Resets all state a callback may have left behind, but not the batch; Display::Draw flushes
  // that itself.
  void Start(Vec2 size) {
    size_ = size;
    clips_.clear();
    SDL_RenderSetClipRect(&renderer_, nullptr);
    SetView({});
    opacity_ = 1;
  }
  void Flush() {
    if (indices_.empty()) return;
    SDL_RenderGeometry(&renderer_, page_, vertices_.data(), static_cast<int>(vertices_.size()), indices_.data(),
                       static_cast<int>(indices_.size()));
    vertices_.clear();
    indices_.clear();
  }

  void Mesh(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices) override {
    // Plain colour uses a white spot of the atlas, with every vertex on the same point, so it goes
    // through the same batches as pictures.
    const Atlas::Place* place = &atlas_.White();
    Vec2 areaSize, areaCorner;
    if (texture) {
      // ScaleOf reads the first three indices, so an empty list has to leave before it.
      if (indices.empty()) return;
      areaSize = texture->Size();
      place = atlas_.Find(*texture, scale_ * ScaleOf(vertices, indices, areaSize));
      if (!place) return;
      // The stored area may differ from the texture's, so uv is shifted by the distance between
      // their upper left corners. If the texture starts at x = 0 and the stored area at x = 10,
      // the shift is -10 units, and a point 10 units into the texture lands on the stored corner.
      areaCorner = {texture->Area().min.x - place->area.min.x, place->area.max.y - texture->Area().max.y};
    }
    const int first = StartPart(place->page, vertices.size());
    for (const Vertex& v : vertices)
      AddVertex(v.position, v.color,
                texture ? place->corner + (v.uv * areaSize + areaCorner) * place->perUnit : place->corner);
    // The caller counts from 0, but the batch may hold earlier vertices.
    for (const int index : indices) indices_.push_back(first + index);
  }

  void Picture(const Texture& texture, const Affine& place, Color tint) override {
    // The root of the area factor: a place that stretches by 2 one way and 8 the other asks for
    // scale 4.
    const float scale = scale_ * std::sqrt(std::abs(place.Determinant()));
    const Atlas::Place* found = atlas_.Find(texture, scale);
    if (!found || tint.a <= 0) return;
    const auto& [page, area, corner, perUnit] = *found;
    const Vec2 far = corner + area.Size() * perUnit;
    const int first = StartPart(page, 4);
    // Clockwise from the upper left. Positions have y up and the page has y down, so area.max.y
    // goes with corner.y.
    AddVertex(place * Vec2{area.min.x, area.max.y}, tint, corner);
    AddVertex(place * area.max, tint, {far.x, corner.y});
    AddVertex(place * Vec2{area.max.x, area.min.y}, tint, far);
    AddVertex(place * area.min, tint, {corner.x, far.y});
    for (const int index : {0, 1, 2, 0, 2, 3}) indices_.push_back(first + index);
  }

  void SetView(const Affine& toPixels) override {
    view_ = toPixels;
    scale_ = std::sqrt(std::abs(toPixels.Determinant()));
  }
  const Affine& View() const override { return view_; }
  void SetOpacity(float opacity) override { opacity_ = opacity; }
  float Opacity() const override { return opacity_; }
  Vec2 TargetSize() const override { return size_; }

  void PushClip(const Rect& rect) override {
    // The view may mirror an axis, so the mapped corners are put in order again.
    const Vec2 a = view_ * rect.min, b = view_ * rect.max;
    Rect clip{{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
    if (!clips_.empty()) {
      const Rect& outer = clips_.back();
      // Rectangles that don't meet end up with min beyond max: 0 to 100 with 150 to 200 gives 150
      // to 100. ApplyClip treats that as nothing visible.
      clip = {{std::max(clip.min.x, outer.min.x), std::max(clip.min.y, outer.min.y)},
              {std::min(clip.max.x, outer.max.x), std::min(clip.max.y, outer.max.y)}};
    }
    clips_.push_back(clip);
    ApplyClip();
  }
  void PopClip() override {
    // Needs a PushClip before it; an empty stack must not be popped.
    clips_.pop_back();
    ApplyClip();
  }

 private:
  // What the first triangle of a mesh shows, compared to the size of the drawing.
  static float ScaleOf(std::span<const Vertex> vertices, std::span<const int> indices, Vec2 size) {
    // Compares the triangle's area as drawn with its area in the drawing: legs of 10 units shown
    // 20 long give 400 / 100, so scale 2. A triangle without area in uv, such as one of a single
    // colour, counts as 1.
    const auto& a = vertices[static_cast<std::size_t>(indices[0])];
    const auto& b = vertices[static_cast<std::size_t>(indices[1])];
    const auto& c = vertices[static_cast<std::size_t>(indices[2])];
    const float drawn = Cross((b.uv - a.uv) * size, (c.uv - a.uv) * size);
    return drawn == 0 ? 1 : std::sqrt(std::abs(Cross(b.position - a.position, c.position - a.position) / drawn));
  }
  int StartPart(SDL_Texture* page, std::size_t count) {
    // Flush draws with page_, so it must run before the page is replaced. With 59998 vertices
    // waiting, 4 more start a new batch, and the index returned is 0. A single mesh above the
    // limit still goes out whole.
    if (page != page_ || vertices_.size() + count > 60000) {
      Flush();
      page_ = page;
    }
    return static_cast<int>(vertices_.size());
  }
  void AddVertex(Vec2 position, Color color, Vec2 uv) {
    // SDL counts y from the top: in a target 720 high, y = 700 becomes 20. The opacity goes into
    // alpha first, because the colour channels are multiplied by the result: (1, 0.5, 0, 0.5) at
    // opacity 0.5 is stored as 64, 32, 0, 64.
    const Vec2 pixel = view_ * position;
    color.a *= opacity_;
    // The pages hold premultiplied colours.
    vertices_.push_back({{pixel.x, size_.y - pixel.y},
                         {Byte(color.r * color.a), Byte(color.g * color.a), Byte(color.b * color.a), Byte(color.a)},
                         {uv.x, uv.y}});
  }
  void ApplyClip() {
    // What is waiting was drawn under the previous clip and has to go out before it changes.
    Flush();
    if (clips_.empty()) {
      SDL_RenderSetClipRect(&renderer_, nullptr);
      return;
    }
    const Rect& clip = clips_.back();
    if (clip.Width() <= 0 || clip.Height() <= 0) {
      // An empty rectangle would mean no clipping at all.
      static constexpr SDL_Rect kOutside{-2, -2, 1, 1};
      SDL_RenderSetClipRect(&renderer_, &kOutside);
      return;
    }
    // Rounded outward, so that pixels partly inside stay visible: y from 10.5 to 20.5 in a target
    // 100 high gives rows 79 to 89.
    const int left = static_cast<int>(std::floor(clip.min.x)), top = static_cast<int>(std::floor(size_.y - clip.max.y));
    const SDL_Rect rect{left, top, static_cast<int>(std::ceil(clip.max.x)) - left,
                        static_cast<int>(std::ceil(size_.y - clip.min.y)) - top};
    SDL_RenderSetClipRect(&renderer_, &rect);
  }

  SDL_Renderer& renderer_;
  Atlas& atlas_;
  Vec2 size_;
  Affine view_;
  // scale_ is derived from view_ and changes only together with it, in SetView.
  float scale_ = 1, opacity_ = 1;
  // In target pixels with y up, each already cut by the ones below it, so the last alone decides.
  std::vector<Rect> clips_;
  // The page that all waiting vertices refer to.
  SDL_Texture* page_ = nullptr;
  std::vector<SDL_Vertex> vertices_;
  std::vector<int> indices_;
};

namespace {
SDL_Window* MakeWindow(const Display::Options& options) {
  // Hints come first: SDL reads the driver hints while it starts video and creates the renderer.
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "1");
  if (options.headless) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl");
  }
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(std::string("no display: ") + SDL_GetError());
  const Uint32 flags = options.headless ? SDL_WINDOW_OPENGL : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  SDL_Window* window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                        options.width, options.height, flags);
  if (!window) throw std::runtime_error(std::string("no window: ") + SDL_GetError());
  // A window asked for smaller than 480 by 360 gets its own size as the minimum, so it isn't
  // enlarged.
  if (!options.headless) SDL_SetWindowMinimumSize(window, std::min(options.width, 480), std::min(options.height, 360));
  return window;
}
SDL_Renderer* MakeRenderer(SDL_Window* window, bool headless) {
  // Without a display there is no refresh to wait for; otherwise presenting is held to the
  // screen's rate.
  SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, headless ? 0 : SDL_RENDERER_PRESENTVSYNC);
  if (!renderer) throw std::runtime_error(std::string("nothing draws here: ") + SDL_GetError());
  return renderer;
}
}  // namespace

// The members depend on each other in this order and are destroyed in reverse: the painter refers
// to the renderer and the atlas, and the renderer belongs to the window.
Display::Display(const Options& options)
    : window_(MakeWindow(options), &SDL_DestroyWindow),
      renderer_(MakeRenderer(window_.get(), options.headless), &SDL_DestroyRenderer),
      atlas_(std::make_unique<Atlas>(*renderer_)),
      painter_(std::make_unique<FramePainter>(*renderer_, *atlas_)) {}
// Defined here because the header knows Atlas and FramePainter by name only, and unique_ptr needs
// the whole type to delete them.
Display::~Display() = default;

Vec2 Display::Size() const {
  int width = 0, height = 0;
  // The output size, not the window's: on a high-density screen it has more pixels.
  SDL_GetRendererOutputSize(renderer_.get(), &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}

// The callback may run more than once for a frame, so it should draw the same each time and not
// move the game ahead.
void Display::Draw(Color background, const std::function<void(Painter&)>& draw) {
  const auto drawAll = [&] {
    painter_->Start(Size());
    draw(*painter_);
  };
  atlas_->Prepare(Screen::Ratio(), drawAll);
  // Sends out whatever a first pass left in the batch, so that the clear below wipes it instead of
  // it showing up in the real pass.
  painter_->Flush();
  SDL_SetRenderDrawColor(renderer_.get(), Byte(background.r), Byte(background.g), Byte(background.b), 255);
  SDL_RenderClear(renderer_.get());
  drawAll();
}
void Display::Present() {
  painter_->Flush();
  SDL_RenderPresent(renderer_.get());
}
void Display::Finish() {
  constexpr SDL_Rect kCorner{0, 0, 1, 1};  // reading needs a drawn picture
  std::uint32_t pixel = 0;
  // Reading back makes SDL run its queued commands and wait for the result; the pixel itself is
  // not used.
  SDL_RenderReadPixels(renderer_.get(), &kCorner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
}
Pixels Display::Read() {
  painter_->Flush();
  const Vec2 size = Size();
  Pixels pixels(static_cast<int>(size.x), static_cast<int>(size.y));
  if (SDL_RenderReadPixels(renderer_.get(), nullptr, SDL_PIXELFORMAT_RGBA32, pixels.data.data(), pixels.width * 4) != 0)
    throw std::runtime_error(std::string("can't read the picture: ") + SDL_GetError());
  // Alpha is the top byte here; the frame is made opaque whatever blending left in it.
  for (auto& pixel : pixels.data) pixel |= 0xFF000000;
  return pixels;
}
