/*
 * Shares out a length among child cells: fixed and relative ones take theirs first, flexible ones
 * divide the rest by weight. The rectangle to fill comes from the screen through Initialize or
 * from a surrounding cell through RepositionForCell; both end in UpdateLayout, which repositions
 * each cell, and a cell may in turn hold another layouter. A turn of the window clears the state
 * at once and lays out again in LateTick.
 */
#include "toolkit/layout/layouter.h"

#include "core/logging/custom_debug.h"
#include "engine/platform/input.h"

template struct Registered<GUILayouter>;

void GUILayouter::OnCreate() {
  if (isRootLayouter) Listen(GUIOrientationManager::OnDeviceOrientationChanged, &GUILayouter::Turn);
}
void GUILayouter::OnStart() {
  if (isRootLayouter && rotationType != GUILayouterRotationType::Both)
    GetNode().SetActive(rotationType == GUIOrientationManager::CurrentRotationType());
  Initialize();
}
void GUILayouter::Turn(GUILayouterRotationType rotation) {
  if (rotationType != GUILayouterRotationType::Both) GetNode().SetActive(rotationType == rotation);
  // Without this, Initialize would keep the rectangle from before the turn, since it prefers a
  // stored one to the screen.
  ResetLayouter();
  isDirty_ = true;
}
void GUILayouter::LateTick() {
  if (std::exchange(isDirty_, false)) Initialize();
}

void GUILayouter::Initialize() {
  const auto rotation =
      rotationType == GUILayouterRotationType::Both ? GUIOrientationManager::CurrentRotationType() : rotationType;
  const auto [shorter, longer] = std::minmax({Screen::size.x, Screen::size.y});
  // Follows the layouter's own rotation, not the window's: one set to Portrait gets 1080x1920 even
  // in a 1920x1080 window.
  const Vec2 screen = rotation == GUILayouterRotationType::Landscape ? Vec2{longer, shorter} : Vec2{shorter, longer};
  SetOccupiedPixels(occupiedPixels_.value_or(Rect{{}, screen}));
}
void GUILayouter::ResetLayouter() {
  occupiedPixels_.reset();
  cells_.clear();
}
void GUILayouter::SetOccupiedPixels(const Rect& rect) {
  occupiedPixels_ = rect;
  // Children are gathered only while the list is empty, so one added later needs a ResetLayouter
  // first.
  if (cells_.empty())
    for (const Node& child : GetNode().Children())
      if (auto* cell = child.Get<GUILayoutCell>()) cells_.emplace_back(cell);
  UpdateLayout();
}
void GUILayouter::RepositionForCell(const LayoutCellInfo& info) {
  SetOccupiedPixels(info.cellRect);
  // A horizontal layouter extends to the right from its own place, so a Left anchor makes it start
  // at the cell's left edge.
  GetNode().SetPosition(info.AnchorPoint());
}

void GUILayouter::UpdateLayout() {
  std::erase_if(cells_, [](const auto& cell) { return !cell; });
  if (cells_.empty() || !occupiedPixels_) return;
  const bool isHorizontal = layouterType == GUILayouterType::Horizontal;
  const Vec2 whole = occupiedPixels_->Size();
  const float length = std::trunc(isHorizontal ? whole.x : whole.y);

  // With a length of 1000, a fixed 200 and a relative 0.25 leave 550; flexible weights of 1 and 4
  // then get 110 and 440.
  float free = length, weights = 0;
  bool isFlexible = false;
  for (const auto& cell : cells_) {
    if (cell->cellType == GUILayoutCellType::Flexible) {
      isFlexible = true;
      weights += cell->sizeValue;
    } else {
      free -= std::trunc(cell->cellType == GUILayoutCellType::FixedSize ? cell->sizeValue : cell->sizeValue * length);
    }
  }
  if (isFlexible && free >= 1 && weights < 1)
    CustomDebug::LogError("{}: Weights for flexible cells is 0!", GetNode().name);

  const auto lengthOf = [&](const GUILayoutCell& cell) {
    if (cell.cellType == GUILayoutCellType::FixedSize) return cell.sizeValue;
    if (cell.cellType == GUILayoutCellType::RelativeFixedSize) return cell.sizeValue * length;
    return weights > 0 ? cell.sizeValue * free / weights : 0;
  };
  float cursor = isInversed ? length : 0;
  for (const auto& cell : cells_) {
    // Inversed, the cursor is the far end of the cell: in 1000, a first cell of 200 spans 800 to
    // 1000.
    const float size = lengthOf(*cell), from = isInversed ? cursor - size : cursor;
    cell->Reposition(layouterType, isHorizontal ? Rect{{from, -whole.y / 2}, {from + size, whole.y / 2}}
                                                : Rect{{-whole.x / 2, from}, {whole.x / 2, from + size}});
    // Truncated as in the sum above, so fractions don't pile up: after a cell of 33.3 the next
    // starts at 33.
    cursor += isInversed ? -std::trunc(size) : std::trunc(size);
  }
}
