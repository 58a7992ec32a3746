/*
 * Draws a texture, or a plain colour without one, into the element's rectangle and shows only the
 * filled share of it. Draw decides how much to lay out and clips the rest; DrawWhole paints by
 * mode.
 */
#include "engine/ui/image.h"

#include "engine/render/painter.h"
#include "engine/scene/node.h"

template struct Registered<Image>;

Rect Image::Share(Rect rect, float amount) const {
  // A quarter of 0 to 100 growing to the right cuts 75 and leaves 0 to 25. Without a direction
  // nothing is cut.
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
    // Never shorter than its two corners. With corners of 20 on a width of 200 that is a fifth; at
    // a fill of 0.1 it is drawn 40 wide and clipped to 20.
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
  if (mode == ImageMode::Tiled) return painter.Tiled(*texture, rect, place, color);
  if (mode == ImageMode::Sliced) return painter.Sliced(*texture, rect, place, {corner, corner}, cornerScale, color);
  if (mode == ImageMode::Banded)
    return painter.Sliced(*texture, rect, place, {corner, 0}, rect.Height() / texture->Size().y, color);
  Vec2 scale = {rect.Width() / texture->Size().x, rect.Height() / texture->Size().y};
  // The smaller factor fits the whole picture in: 100 × 50 in 200 × 200 is doubled, not stretched
  // fourfold in height.
  if (preserveAspect) scale = Vec2{1, 1} * std::min(scale.x, scale.y);
  // Read from the right: the picture's centre goes to the origin, is scaled there and then moved
  // to the middle of the rectangle.
  painter.Picture(
      *texture, place * Affine::Move(rect.Centre()) * Affine::Stretch(scale) * Affine::Move(-texture->Area().Centre()),
      color);
}

// A rectangle smaller than its corners shrinks them.
float Image::CornerScale(const Rect& rect) const {
  // Corners of 20 in a width of 30 give 30 / 40 = 0.75. With corner 0 the divisions give infinity
  // and cornerScale stands.
  return std::min({cornerScale, rect.Width() / (2 * corner), rect.Height() / (2 * corner)});
}
