#pragma once
#include "engine/ui/label.h"
#include "ui/popups/gui_popup.h"
#include "ui/widgets/looping_effect.h"

class IPurchasableBitService;

// Presents a bat that the player was given.
class BitPopup : public GUIPopup {
 public:
  REFLECT(BitPopup, bitIcon, topLabel, claimButton, effectParentTransform)
  static inline Event<> OnBitReceived;  // claimed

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
  IPurchasableBitService* purchasableBitService_ = nullptr;
};
