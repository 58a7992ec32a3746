/*
 * Places the node's children in cells at the start, on a call, or in the next Tick once
 * repositionNow is set. Add and Remove only change the parent and leave the layout to a later
 * Reposition.
 */
#include "toolkit/layout/grid.h"

#include "engine/scene/world.h"

template struct Registered<Grid>;

void Grid::Reposition() {
  std::vector<Node*> children;
  for (Node& child : GetNode().Children()) children.push_back(&child);
  if (sorted) std::ranges::stable_sort(children, {}, &Node::name);
  int along = 0, line = 0;
  for (Node* child : children) {
    const auto [column, row] =
        arrangement == GridArrangement::Horizontal ? std::pair(along, line) : std::pair(line, along);
    child->SetPosition({cellWidth * static_cast<float>(column), -cellHeight * static_cast<float>(row)});
    if (++along == maxPerLine) {
      along = 0;
      ++line;
    }
  }
  OnRepositionEnded.Raise();
}
void Grid::Add(Node& node) { node.SetParent(GetNode()); }
void Grid::Remove(Node& node) { node.SetParent(GetWorld().Root()); }

void Grid::Tick(float) {
  if (std::exchange(repositionNow, false)) Reposition();
}
