/*
 * Builds the compound shapes, plain rectangles, stretched frames and repeated pictures, out of
 * triangles and passes them to the virtual Mesh, so every painter gets them by implementing that
 * alone.
 */
#include "engine/render/painter.h"

#include "engine/render/texture.h"

void Painter::Fill(const Rect& rect, Color color) {
  const Vertex corners[] = {{rect.min, color, {}},
                            {{rect.max.x, rect.min.y}, color, {}},
                            {rect.max, color, {}},
                            {{rect.min.x, rect.max.y}, color, {}}};
  static constexpr int kIndices[] = {0, 1, 2, 0, 2, 3};
  Mesh(nullptr, corners, kIndices);
}

void Painter::Sliced(const Texture& texture, const Rect& rect, const Affine& place, Vec2 corner, float scale,
                     Color tint) {
  // Both limits act on the one scale, so corners keep their proportions. Ends of 20 units in a
  // rectangle 30 wide get at most 0.75: each is 15 wide and they meet in the middle.
  if (corner.x > 0) scale = std::min(scale, rect.Width() / (2 * corner.x));
  if (corner.y > 0) scale = std::min(scale, rect.Height() / (2 * corner.y));
  const Vec2 shown = corner * scale, part{corner.x / texture.Size().x, corner.y / texture.Size().y};
  const float xs[] = {rect.min.x, rect.min.x + shown.x, rect.max.x - shown.x, rect.max.x};
  const float ys[] = {rect.max.y, rect.max.y - shown.y, rect.min.y + shown.y, rect.min.y};
  // The cuts in the picture stay put whatever the scale: 20 units of 100 are always 0.2 and 0.8.
  const float us[] = {0, part.x, 1 - part.x, 1}, vs[] = {0, part.y, 1 - part.y, 1};
  std::array<Vertex, 16> vertices;
  for (std::size_t row = 0; row < 4; ++row)
    for (std::size_t column = 0; column < 4; ++column)
      vertices[row * 4 + column] = {place * Vec2{xs[column], ys[row]}, tint, {us[column], vs[row]}};
  static constexpr auto kIndices = [] {
    std::array<int, 54> indices{};
    std::size_t next = 0;
    // The upper left vertices of the nine cells in a grid four wide; 3 and 7 end a row and start
    // no cell. Cell 5 gives 5, 6, 10 and 5, 10, 9.
    for (const int corner0 : {0, 1, 2, 4, 5, 6, 8, 9, 10})
      for (const int step : {0, 1, 5, 0, 5, 4}) indices[next++] = corner0 + step;
    return indices;
  }();
  Mesh(&texture, vertices, kIndices);
}

void Painter::Tiled(const Texture& texture, const Rect& rect, const Affine& place, Color tint) {
  const Vec2 size = texture.Size();
  // The texture's size must be above 0 both ways, or the loops would not advance.
  for (float top = rect.max.y; top > rect.min.y; top -= size.y) {
    for (float left = rect.min.x; left < rect.max.x; left += size.x) {
      const float right = std::min(left + size.x, rect.max.x), bottom = std::max(top - size.y, rect.min.y);
      // The last column and row are cut, not squeezed: a width of 250 with tiles of 100 ends in
      // one 50 wide with u = 0.5.
      const float u = (right - left) / size.x, v = (top - bottom) / size.y;
      const Vertex corners[] = {{place * Vec2{left, top}, tint, {0, 0}},
                                {place * Vec2{right, top}, tint, {u, 0}},
                                {place * Vec2{right, bottom}, tint, {u, v}},
                                {place * Vec2{left, bottom}, tint, {0, v}}};
      static constexpr int kIndices[] = {0, 1, 2, 0, 2, 3};
      Mesh(&texture, corners, kIndices);
    }
  }
}
