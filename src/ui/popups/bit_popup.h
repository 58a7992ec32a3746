/*
 * Declares the popup that presents a bat, with an icon, a label, a claim button and a looping
 * shine. Construct has to run before the first Show, which asks the bat service for the picture.
 */
#pragma once
#include "core/gui/gui_popup.h"
#include "core/gui/screen_events.h"
#include "engine/ui/label.h"
#include "ui/widgets/looping_effect.h"

class IPurchasableBitService;

// Presents a bat that the player was given.
class BitPopup : public GUIPopup, public BitPopupEvents {
 public:
  REFLECT(BitPopup, bitIcon, topLabel, claimButton, effectParentTransform)

  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  Ref<Image> bitIcon;
  Ref<Label> topLabel;
  Ref<Button> claimButton;
  Ref<Node> effectParentTransform;
  LoopingEffect shineEffect_;
  // Borrowed from Services; this class does not delete it.
  IPurchasableBitService* purchasableBitService_ = nullptr;
};
