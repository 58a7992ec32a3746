/*
 * Splits an SVG file into its top-level groups and renders the whole or one group to pixels. The
 * constructor keeps the markup as text, and Rasterise wraps the wanted piece in a new SVG document
 * for SDL_image, so any area can be drawn at any scale. VisibleArea uses a coarse rendering of the
 * same kind to find where something shows.
 */
#include "engine/render/drawing.h"

#include <SDL_image.h>

#include <pugixml.hpp>

namespace {
template <std::size_t Count>
std::array<float, Count> Numbers(std::string_view text) {
  // from_chars doesn't skip blanks, so they and commas are removed before each number. Too few
  // numbers throw; anything after the last is ignored.
  std::array<float, Count> numbers{};
  for (float& number : numbers) {
    while (!text.empty() && (text.front() == ' ' || text.front() == ',')) text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{}) throw std::runtime_error("expected a number in the drawing");
    text.remove_prefix(static_cast<std::size_t>(end - text.data()));
  }
  return numbers;
}
std::string MarkupOf(const pugi::xml_node& node) {
  std::ostringstream markup;
  node.print(markup, "", pugi::format_raw);
  return std::move(markup).str();
}
}  // namespace

Drawing::Drawing(const std::string& svg) {
  pugi::xml_document document;
  const auto read = document.load_buffer(svg.data(), svg.size());
  const auto root = document.child("svg");
  if (!read || !root) throw std::runtime_error("not an SVG drawing");
  const auto box = root.attribute("viewBox");
  if (!box) throw std::runtime_error("the drawing has no viewBox");
  const auto [x, y, width, height] = Numbers<4>(box.value());
  // Turning y up swaps top and bottom: a viewBox of 0 0 200 100 becomes the area from (0, -100) to
  // (200, 0).
  area_ = {{x, -y - height}, {x + width, -y}};

  for (const auto& node : root.children()) {
    const auto markup = MarkupOf(node);
    everything_ += markup;
    // Kept apart as well, so that a group drawn alone still finds the gradients and the like it
    // refers to.
    if (node.name() == std::string_view("defs")) definitions_ += markup;
    const auto id = node.attribute("id");
    // Other nodes show only when everything is drawn.
    if (node.name() != std::string_view("g") || !id) continue;
    Part part{id.value(), node.attribute("data-parent").value(), {}, markup};
    if (const auto pivot = node.attribute("data-pivot")) {
      const auto [px, py] = Numbers<2>(pivot.value());
      part.pivot = {px, -py};
    }
    parts_.push_back(std::move(part));
  }
}

const Drawing::Part* Drawing::Find(std::string_view id) const {
  // With equal ids the first wins. The pointer leads into this drawing and lasts no longer than it
  // does.
  const auto found = std::ranges::find(parts_, id, &Part::id);
  return found == parts_.end() ? nullptr : &*found;
}

Pixels Drawing::Rasterise(const Part* part, const Rect& area, float pixelsPerUnit) const {
  // At least one pixel, however small the area or scale.
  const int width = std::max(1, static_cast<int>(std::lround(area.Width() * pixelsPerUnit)));
  // The view box is turned back to the file's y, hence -area.max.y. The definitions are added only
  // for a part, since everything_ already contains them.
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
  // Taken from the real width, because rounding changes it: 100 units make 13 pixels of about 7.7
  // units, not 8.
  const float unit = area_.Width() / static_cast<float>(pixels.width);
  std::optional<Rect> visible;
  for (int y = 0; y < pixels.height; ++y) {
    for (int x = 0; x < pixels.width; ++x) {
      if (pixels.At(x, y) >> 24 == 0) continue;
      const Vec2 corner = {area_.min.x + static_cast<float>(x) * unit, area_.max.y - static_cast<float>(y) * unit};
      // One pixel of margin on each side makes up for the coarse rendering. With a unit of 8 and a
      // corner at (80, -40), the box runs from (72, -56) to (96, -32), so the result may reach
      // slightly beyond the view box.
      const Rect pixel = {corner - Vec2{unit, 2 * unit}, corner + Vec2{2 * unit, unit}};  // and its neighbours
      visible = visible ? visible->Including(pixel.min).Including(pixel.max) : pixel;
    }
  }
  return visible;
}
