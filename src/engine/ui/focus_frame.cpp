/*
 * Draws a frame 14 units outside its rectangle, but only while focus is shown and lies on the
 * Selectable found through Get.
 */
#include "engine/ui/focus_frame.h"

#include "engine/render/painter.h"
#include "engine/scene/node.h"
#include "engine/ui/selectable.h"

template struct Registered<FocusFrame>;

void FocusFrame::Draw(Painter& painter) {
  constexpr float kDistance = 14, kCorner = 56;
  if (!Pointer::isFocusShown || Pointer::Focus() != Ref<PointerTarget>(Get<Selectable>())) return;
  painter.Sliced(*frame_, GetRect().Local().Grown(kDistance), Affine::Of(GetNode().WorldPose()), {kCorner, kCorner});
}
