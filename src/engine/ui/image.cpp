#include "engine/ui/image.h"

#include "engine/render/painter.h"
#include "engine/scene/node.h"

template struct Registered<Image>;

void Image::SetNativeSize() { GetRect().size = texture->Size(); }

Rect Image::Share(Rect rect, float amount) const {
  const Vec2 cut = rect.Size() * (1 - amount);
  if (fill == FillDirection::Right) rect.max.x -= cut.x;
  if (fill == FillDirection::Left) rect.min.x += cut.x;
  if (fill == FillDirection::Up) rect.max.y -= cut.y;
  if (fill == FillDirection::Down) rect.min.y += cut.y;
  return rect;
}

void Image::Draw(Painter& painter) {
  const Rect whole = GetRect().Local();
  if (color.a <= 0 || (fill != FillDirection::None && fillAmount <= 0)) return;
  const Affine place = Affine::Of(GetNode().WorldPose());
  const Rect shown = Share(whole, fillAmount);
  Rect drawn = whole;
  if (!texture) {
    drawn = shown;
  } else if (mode == ImageMode::Sliced) {  // a round end moves along, as far as there is room for both ends
    const bool isUpright = fill == FillDirection::Up || fill == FillDirection::Down;
    const float length = isUpright ? whole.Height() : whole.Width();
    drawn = Share(whole, std::min(1.f, std::max(fillAmount, 2 * corner * CornerScale(whole) / length)));
  }
  const bool isCut = drawn != shown;
  if (isCut) painter.PushClip({place * shown.min, place * shown.max});
  DrawWhole(painter, drawn, place);
  if (isCut) painter.PopClip();
}

void Image::DrawWhole(Painter& painter, const Rect& rect, const Affine& place) const {
  if (!texture) {
    const Vertex corners[] = {{place * rect.min, color, {}},
                              {place * Vec2{rect.max.x, rect.min.y}, color, {}},
                              {place * rect.max, color, {}},
                              {place * Vec2{rect.min.x, rect.max.y}, color, {}}};
    static constexpr int kIndices[] = {0, 1, 2, 0, 2, 3};
    return painter.Mesh(nullptr, corners, kIndices);
  }
  if (mode == ImageMode::Tiled) return DrawTiled(painter, rect, place);
  if (mode != ImageMode::Simple) return DrawSliced(painter, rect, place);
  Vec2 scale = {rect.Width() / texture->Size().x, rect.Height() / texture->Size().y};
  if (preserveAspect) scale = Vec2{1, 1} * std::min(scale.x, scale.y);
  painter.Picture(
      *texture, place * Affine::Move(rect.Centre()) * Affine::Stretch(scale) * Affine::Move(-texture->Area().Centre()),
      color);
}

// A rectangle smaller than its corners shrinks them.
float Image::CornerScale(const Rect& rect) const {
  return std::min({cornerScale, rect.Width() / (2 * corner), rect.Height() / (2 * corner)});
}

void Image::DrawSliced(Painter& painter, const Rect& rect, const Affine& place) const {
  const Vec2 drawing = texture->Size();
  const bool isBanded = mode == ImageMode::Banded;
  const float scale = isBanded ? rect.Height() / drawing.y : CornerScale(rect);
  const float across = corner * scale, up = isBanded ? 0 : across;
  const float xs[] = {rect.min.x, rect.min.x + across, rect.max.x - across, rect.max.x};
  const float ys[] = {rect.max.y, rect.max.y - up, rect.min.y + up, rect.min.y};
  const float us[] = {0, corner / drawing.x, 1 - corner / drawing.x, 1};
  const float cornerV = isBanded ? 0 : corner / drawing.y;
  const float vs[] = {0, cornerV, 1 - cornerV, 1};
  std::array<Vertex, 16> vertices;
  for (std::size_t row = 0; row < 4; ++row)
    for (std::size_t column = 0; column < 4; ++column)
      vertices[row * 4 + column] = {place * Vec2{xs[column], ys[row]}, color, {us[column], vs[row]}};
  static constexpr auto kIndices = [] {
    std::array<int, 54> indices{};
    std::size_t next = 0;
    for (int row = 0; row < 3; ++row)
      for (int column = 0; column < 3; ++column) {
        const int i = row * 4 + column;
        for (const int vertex : {i, i + 1, i + 5, i, i + 5, i + 4}) indices[next++] = vertex;
      }
    return indices;
  }();
  painter.Mesh(texture.Get(), vertices, kIndices);
}

void Image::DrawTiled(Painter& painter, const Rect& rect, const Affine& place) const {
  painter.PushClip({place * rect.min, place * rect.max});
  const Rect& area = texture->Area();
  for (float y = rect.max.y; y > rect.min.y; y -= area.Height())
    for (float x = rect.min.x; x < rect.max.x; x += area.Width())
      painter.Picture(*texture, place * Affine::Move(Vec2{x, y} - Vec2{area.min.x, area.max.y}), color);
  painter.PopClip();
}
