#pragma once
#include <optional>

#include "toolkit/layout/layout_cell.h"
#include "toolkit/layout/orientation_manager.h"

// Divides the screen, or the cell it lies in, among the GUILayoutCells right below it: from its own place to the
// right, or upwards. For things in the world; on a canvas, UiRect and LayoutGroup do this.
class GUILayouter : public Component, public ILayoutCellHandler {
 public:
  GUILayouterType layouterType = GUILayouterType::Horizontal;
  GUILayouterRotationType rotationType = GUILayouterRotationType::Both;  // else only seen while the window is so
  bool isRootLayouter = true;                                            // has the screen, not a cell
  bool isInversed = false;                                               // begins at the far end
  REFLECT(GUILayouter, layouterType, rotationType, isRootLayouter, isInversed)

  const std::optional<Rect>& OccupiedPixels() const { return occupiedPixels_; }
  void SetOccupiedPixels(const Rect& rect);
  void Initialize();
  void UpdateLayout();
  void ResetLayouter();
  void RepositionForCell(const LayoutCellInfo& info) override;

  void OnCreate() override;
  void OnStart() override;
  void LateTick() override;

 private:
  void Turn(GUILayouterRotationType rotation);
  std::vector<Ref<GUILayoutCell>> cells_;
  std::optional<Rect> occupiedPixels_;
  bool isDirty_ = false;
};
