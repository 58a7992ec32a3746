#pragma once
#include "core/gui/gui_popup.h"
#include "gameplay/tutorial_popup_animation_info.h"

class CustomAdvertisingManager;

// Explains one kind of obstacle before the penguin meets it. The way on comes when all has been seen once.
class TutorialPopup : public GUIPopup {
 public:
  REFLECT(TutorialPopup, tutorialsAnimations, continueButton, buttonTweenScale)
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void ShowAnimationByType(TutorialType type, const std::function<void()>& finished);
  void Continue();

  std::vector<Ref<TutorialPopupAnimationInfo>> tutorialsAnimations;
  Ref<Button> continueButton;
  Ref<Tweener> buttonTweenScale;
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
};
