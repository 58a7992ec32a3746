/*
 * Declares a popup with a single OK button, whose effect is a member because it has to last from
 * Show to Hide.
 */
#pragma once
#include "core/gui/gui_popup.h"
#include "ui/widgets/looping_effect.h"

// The card that closes the story of the results.
class EndGamePopup : public GUIPopup {
 public:
  REFLECT(EndGamePopup, okButton, effectParentTransform)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void OnEnable() override;

 private:
  Ref<Button> okButton;
  Ref<Node> effectParentTransform;
  LoopingEffect mainEffect_;
};
