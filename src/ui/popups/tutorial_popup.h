#pragma once
#include "core/gui/gui_popup.h"
#include "gameplay/tutorial_popup_animation_info.h"

class CustomAdvertisingManager;

// Explains one kind of obstacle before the penguin meets it. The way on comes after a moment, while the clip plays on.
class TutorialPopup : public GUIPopup {
 public:
  REFLECT(TutorialPopup, tutorialsAnimations, continueButton, buttonTweenScale, buttonDelay)
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void Continue();

  std::vector<Ref<TutorialPopupAnimationInfo>> tutorialsAnimations;
  Ref<Button> continueButton;
  Ref<Tweener> buttonTweenScale;
  float buttonDelay = 0.7f;  // unscaled seconds
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
};
