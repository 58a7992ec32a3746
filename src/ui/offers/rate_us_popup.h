#pragma once
#include "core/gui/gui_popup.h"
#include "ui/widgets/looping_effect.h"

// One of the stars to choose from.
class StarItem : public Component {
 public:
  REFLECT(StarItem, index, selectedImage, button)
  Event<int> Clicked;  // with its index
  void SetSelected(bool isSelected) { selectedImage->SetActive(isSelected); }
  void OnEnable() override {
    Listen(button->clicked, [this] { Clicked.Raise(index); });
  }

 private:
  int index = 0;
  Ref<Node> selectedImage;
  Ref<Button> button;
};

// Asks for a rating. Five stars lead on to the store.
class RateUsPopup : public GUIPopup {
 public:
  REFLECT(RateUsPopup, stars, rateButton, effectParentTransform)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void OnEnable() override;

 private:
  void OnStarClicked(int index);
  void OnClickRateButton();

  std::vector<Ref<StarItem>> stars;
  Ref<Button> rateButton;
  Ref<Node> effectParentTransform;
  LoopingEffect shine_;
  int currentRate_ = -1;  // the last chosen star
  bool isRated_ = false;
};
