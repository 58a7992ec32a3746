#include "engine/render/drawing.h"

#include <SDL_image.h>

namespace {
// The text between the quotes after `name=`, or nothing.
std::optional<std::string_view> Attribute(std::string_view tag, std::string_view name) {
  const std::string key = " " + std::string(name) + "=\"";
  const auto at = tag.find(key);
  if (at == std::string_view::npos) return std::nullopt;
  const auto from = at + key.size();
  return tag.substr(from, tag.find('"', from) - from);
}
template <std::size_t Count>
std::array<float, Count> Numbers(std::string_view text) {
  std::array<float, Count> numbers{};
  for (float& number : numbers) {
    while (!text.empty() && (text.front() == ' ' || text.front() == ',')) text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{}) throw std::runtime_error("expected a number in the drawing");
    text.remove_prefix(static_cast<std::size_t>(end - text.data()));
  }
  return numbers;
}
}  // namespace

Drawing::Drawing(const std::string& svg) {
  const auto start = svg.find("<svg");
  const auto open = svg.find('>', start), close = svg.rfind("</svg>");
  if (start == std::string::npos || close == std::string::npos) throw std::runtime_error("not an SVG drawing");
  const auto box = Attribute(std::string_view(svg).substr(start, open - start), "viewBox");
  if (!box) throw std::runtime_error("the drawing has no viewBox");
  const auto [x, y, width, height] = Numbers<4>(*box);
  area_ = {{x, -y - height}, {x + width, -y}};

  everything_ = svg.substr(open + 1, close - open - 1);
  if (const auto from = everything_.find("<defs>"); from != std::string::npos) {
    const auto to = everything_.find("</defs>") + std::string_view("</defs>").size();
    definitions_ = everything_.substr(from, to - from);
  }
  // Groups are not nested, so a part ends at the next closing tag.
  for (auto at = everything_.find("<g "); at != std::string::npos; at = everything_.find("<g ", at + 1)) {
    const auto markup = everything_.substr(at, everything_.find("</g>", at) + 4 - at);
    const auto tag = std::string_view(markup).substr(0, markup.find('>'));
    const auto id = Attribute(tag, "id");
    if (!id) continue;
    Part part{std::string(*id), std::string(Attribute(tag, "data-parent").value_or("")), {}, markup};
    if (const auto pivot = Attribute(tag, "data-pivot")) {
      const auto [px, py] = Numbers<2>(*pivot);
      part.pivot = {px, -py};
    }
    parts_.push_back(std::move(part));
  }
}

const Drawing::Part* Drawing::Find(std::string_view id) const {
  const auto found = std::ranges::find(parts_, id, &Part::id);
  return found == parts_.end() ? nullptr : &*found;
}

Pixels Drawing::Rasterise(const Part* part, const Rect& area, float pixelsPerUnit) const {
  const int width = std::max(1, static_cast<int>(std::lround(area.Width() * pixelsPerUnit)));
  const std::string svg = fmt::format(
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="{1}" height="{2}" viewBox="{0} {3} {1} {2}">{4}{5}</svg>)",
      area.min.x, area.Width(), area.Height(), -area.max.y, part ? definitions_ : "",
      part ? part->markup : everything_);
  // By width only: given both sizes, the loader keeps the proportions and leaves clear columns.
  const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
      IMG_LoadSizedSVG_RW(SDL_RWFromConstMem(svg.data(), static_cast<int>(svg.size())), width, 0), &SDL_FreeSurface);
  if (!surface) throw std::runtime_error(std::string("can't draw it: ") + IMG_GetError());
  return {*surface, width};  // it may have added a clear column
}

std::optional<Rect> Drawing::VisibleArea(const Part* part) const {
  constexpr float kUnits = 8;  // of the drawing in one pixel: precise enough, and quick
  const Pixels pixels = Rasterise(part, area_, 1 / kUnits);
  const float unit = area_.Width() / static_cast<float>(pixels.width);
  std::optional<Rect> visible;
  for (int y = 0; y < pixels.height; ++y) {
    for (int x = 0; x < pixels.width; ++x) {
      if (pixels.At(x, y) >> 24 == 0) continue;
      const Vec2 corner = {area_.min.x + static_cast<float>(x) * unit, area_.max.y - static_cast<float>(y) * unit};
      const Rect pixel = {corner - Vec2{unit, 2 * unit}, corner + Vec2{2 * unit, unit}};  // and its neighbours
      visible = visible ? visible->Including(pixel.min).Including(pixel.max) : pixel;
    }
  }
  return visible;
}
