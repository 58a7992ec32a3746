#pragma once
#include "engine/scene/component.h"

ENUM(GridArrangement, Horizontal = 0, Vertical = 1)  // fills rows; fills columns

// Sets its children, of whatever kind, on a regular grid: to the right and down from its own place.
class Grid : public Component {
 public:
  GridArrangement arrangement = GridArrangement::Horizontal;
  int maxPerLine = 0;  // 0: all in one line
  float cellWidth = 200, cellHeight = 200;
  bool repositionNow = false;  // in the next step
  bool sorted = false;         // by name
  REFLECT(Grid, arrangement, maxPerLine, cellWidth, cellHeight, repositionNow, sorted)
  Event<> OnRepositionEnded;

  void Reposition();
  void Add(Node& node);
  void Remove(Node& node);

  void OnStart() override { Reposition(); }
  void Tick(float dt) override;
};
