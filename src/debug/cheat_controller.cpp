/*
 * Runs the cheat panel and the interface parts that depend on it. The controller puts itself into
 * current_ on creation, and the other classes fetch it from there in their OnStart. A flipped
 * switch writes straight into the controller's option and raises OnChangeOptions, on which
 * CheatUIRootMarker shows or hides its node.
 */
#include "debug/cheat_controller.h"

#include "engine/scene/node.h"

template struct Registered<CheatController>;
template struct Registered<CheatCheckerBase>;
template struct Registered<CheatButtonBase>;
template struct Registered<CheatUIRootMarker>;

void CheatController::OnCreate() {
  StaticBehaviour::OnCreate();
  current_ = this;
}
void CheatController::OnStart() {
  buttonActivateOptions->GetNode().SetActive(cheatBuild);
  ShowOptions(false);
  if (!cheatBuild) return;
  Listen(buttonActivateOptions->clicked, [this] { ShowOptions(!showOptions_); });
  Wire(*toggleDisableUI, disableUI);
  Wire(*toggleDisableADS, disableADS);
  Wire(*toggleForceOpenContent, forceOpenContent);
  Wire(*toggleForceLikeSubscribe, forceLikeSubscribe);
}
void CheatController::Wire(Toggle& toggle, bool& option) {
  // Set before listening, so that the starting value cannot come back as a change.
  toggle.SetOn(option);
  Listen(toggle.changed, [this, &option](bool isOn) {
    option = isOn;
    OnChangeOptions.Raise();
  });
}
void CheatController::ShowOptions(bool isShown) {
  showOptions_ = isShown;
  bgObject->SetActive(isShown);
}

void CheatCheckerBase::OnStart() {
  panel_ = CheatController::Current();
  if (!panel_ || !panel_->CheatBuid()) SetEnabled(false);
}
void CheatButtonBase::OnStart() {
  CheatCheckerBase::OnStart();
  if (!button) button = Get<Button>();
  // The base disables this component where cheating is not allowed, so it must run before this
  // check.
  if (button && IsEnabled()) Listen(button->clicked, &CheatButtonBase::OnButtonClick);
}
void CheatUIRootMarker::OnStart() {
  CheatCheckerBase::OnStart();
  if (!panel_) return;
  Listen(panel_->OnChangeOptions, &CheatUIRootMarker::UpdateCheatState);
  // The event tells only of later changes; the present state has to be read once.
  UpdateCheatState();
}
void CheatUIRootMarker::UpdateCheatState() {
  if (panel_ && panel_->CheatBuid()) GetNode().SetActive(!panel_->DisableUI());
}
