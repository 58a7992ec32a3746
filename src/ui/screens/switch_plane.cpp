/*
 * Covers the view, runs the caller's callback at full cover, then uncovers and switches its own
 * node off.
 */
#include "ui/screens/switch_plane.h"

#include "engine/scene/node.h"

template struct Registered<SwitchPlane>;

void SwitchPlane::ShowSwitchPlane(std::function<void()> onSwitchPlaneScaleFinish) {
  GetNode().SetActive(true);
  coverAnimation->SetBeginStateImmediately();
  coverAnimation->SetEndState(0, [this, finished = std::move(onSwitchPlaneScaleFinish)](Tweener& cover) {
    if (finished) finished();
    // The component may be gone by then, hence the check.
    cover.SetBeginState(0, [self = Ref<SwitchPlane>(this)](Tweener&) {
      if (self) self->GetNode().SetActive(false);
    });
  });
}
