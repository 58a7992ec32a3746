/*
 * Places the active children one after another by their sizes. Arrange gathers their rectangles,
 * has LimitTexts settle the labels that fit their words, measures the content and then walks a pen
 * from the top left. The order matters: FitInto resizes labels, so it comes before measuring, and
 * with `fit` the group's own size must be set before the pen starts.
 */
#include "engine/ui/layout_group.h"

#include "engine/scene/node.h"
#include "engine/ui/label.h"

template struct Registered<LayoutGroup>;

// Texts that fit their words get what the others leave.
void LayoutGroup::LimitTexts(const std::vector<UiRect*>& rects, float width) const {
  std::vector<Label*> texts;
  float others = 0;
  for (const UiRect* rect : rects) {
    auto* label = rect->Get<Label>();
    if (label && label->IsFitting())
      texts.push_back(label);
    else
      others += rect->Size().x;
  }
  const bool isShared = direction == GroupDirection::Horizontal;
  // A picture 100 wide and two texts, spacing 10, in a width of 300: 300 - (100 + 20) leaves 180,
  // so each text may take 90.
  if (isShared) width -= others + spacing * static_cast<float>(rects.size() - 1);
  // At least 1, because a Label takes 0 for no limit.
  for (Label* text : texts) text->FitInto(std::max(1.f, isShared ? width / static_cast<float>(texts.size()) : width));
}

void LayoutGroup::Arrange() {
  std::vector<UiRect*> rects;
  for (const Node& child : GetNode().Children())
    if (auto* rect = child.Get<UiRect>(); rect && child.IsActive()) rects.push_back(rect);
  auto* own = Get<UiRect>();
  if (rects.empty() || !own) return;

  if (!fit && columns == 0) LimitTexts(rects, own->Size().x - 2 * padding.x);

  const bool isGrid = columns > 0, isRow = isGrid || direction == GroupDirection::Horizontal;
  const std::size_t perLine = isGrid ? static_cast<std::size_t>(columns) : rects.size();
  Vec2 cell, content;  // the largest child; everything
  for (const UiRect* rect : rects) {
    const Vec2 size = rect->Size();
    cell = {std::max(cell.x, size.x), std::max(cell.y, size.y)};
    content += size + Vec2{spacing, spacing};
  }
  content -= {spacing, spacing};
  if (isGrid) {
    // The lines are rounded up: 7 children in 3 columns need (7 + 2) / 3 = 3.
    const std::size_t across = std::min(perLine, rects.size()), lines = (rects.size() + perLine - 1) / perLine;
    content = Vec2{static_cast<float>(across), static_cast<float>(lines)} * (cell + Vec2{spacing, spacing}) -
              Vec2{spacing, spacing};
  } else {
    (isRow ? content.y : content.x) = isRow ? cell.y : cell.x;
  }
  if (fit) own->size = content + padding * 2;

  const Vec2 inner = own->Size() - padding * 2;
  const float share = align == GroupAlign::Start ? 0.f : align == GroupAlign::Centre ? 0.5f : 1.f;
  Vec2 pen{-inner.x / 2 + (inner.x - content.x) * (isRow ? share : 0.5f),
           inner.y / 2 - (inner.y - content.y) * (isRow ? 0.5f : share)};
  const Vec2 start = pen;
  for (std::size_t i = 0; i < rects.size(); ++i) {
    UiRect& rect = *rects[i];
    const Vec2 size = rect.Size(), room = isGrid ? cell : isRow ? Vec2{size.x, cell.y} : Vec2{cell.x, size.y};
    rect.anchor = {};
    const Vec2 before = rect.position;
    // The position is that of the pivot. With pivot x 0 and a width of 100 it lies 50 left of the
    // middle, on the child's left edge.
    rect.position = pen + Vec2{room.x, -room.y} / 2 + (rect.pivot - Vec2{0.5f, 0.5f}) * size;
    if (keepAcross) (isRow ? rect.position.y : rect.position.x) = isRow ? before.y : before.x;
    if (isRow) {
      pen.x += room.x + spacing;
      if (isGrid && (i + 1) % perLine == 0) pen = {start.x, pen.y - cell.y - spacing};
    } else {
      pen.y -= room.y + spacing;
    }
  }
}
