#pragma once
#include "core/gui/gui_popup.h"
#include "ui/widgets/looping_effect.h"

// Asks for a like or a comment on one of the game's pages, for a reward.
class SocialPopup : public GUIPopup {
 public:
  REFLECT(SocialPopup, fetcherButton, effectParentTransforms, rewardLabel)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void CloseButton_OnClick() override;
  void OnEnable() override;

 private:
  void FetcherButton_OnClick();
  Ref<Button> fetcherButton;
  std::vector<Ref<Node>> effectParentTransforms;
  Ref<Label> rewardLabel;
  std::vector<LoopingEffect> shines_;
};
