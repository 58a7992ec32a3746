/*
 * Runs the cover to its end state, calls the given step under it, then runs the cover back and
 * switches the node off.
 */
#include "core/gui/switch_plane.h"

#include "core/gui/gui_manager.h"
#include "engine/scene/node.h"

template struct Registered<SwitchPlane>;

void SwitchPlane::ShowSwitchPlane(std::function<void()> onSwitchPlaneScaleFinish) {
  // This must come first: on an inactive node the tween would jump to its end and call back at
  // once.
  GetNode().SetActive(true);
  GUIManager::InputDisable(this);
  coverAnimation->SetBeginStateImmediately();
  coverAnimation->SetEndState(0, [this, finished = std::move(onSwitchPlaneScaleFinish)](Tweener& cover) {
    GUIManager::InputEnable(this);
    if (finished) finished();
    cover.SetBeginState(0, [self = Ref<SwitchPlane>(this)](Tweener&) {
      if (self) self->GetNode().SetActive(false);
    });
  });
}
