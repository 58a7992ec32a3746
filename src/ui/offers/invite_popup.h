/*
 * Declares a popup that runs a looping effect while shown.
 */
#pragma once
#include "core/gui/gui_popup.h"
#include "engine/ui/label.h"
#include "ui/widgets/looping_effect.h"

class InvitePopup : public GUIPopup {
 public:
  REFLECT(InvitePopup, sendButton, invitedFriendsCountLabel, effectParentTransform, rewardTextMesh)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  /* Overriding these would hide the base's other overloads of Show and Hide; the using lines keep
     them callable, as in the plain Hide() of OnEnable. */
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void OnEnable() override;

 private:
  void UpdateFriendsCount();
  Ref<Button> sendButton;
  Ref<Label> invitedFriendsCountLabel, rewardTextMesh;
  Ref<Node> effectParentTransform;
  LoopingEffect shine_;
};
