#pragma once
#include "core/gui/gui_popup.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"

class CustomAdvertisingManager;

// Holds a running match, with the sound switches and the way back to the menu.
class PausePopup : public GUIPopup {
 public:
  REFLECT(PausePopup, menuButton, soundsButton, soundsLabel, vibrationButton, vibrationLabel, panel, guest)
  using GUIPopup::Hide;
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void Hide(const HideRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OfferVibration(bool isSupported);
  void RenewLabels();
  void OnSoundsButtonClicked();  // music and sounds, each by itself
  void OnVibrationButtonClicked();
  void OnMenuButtonClicked();

  Ref<Button> menuButton;
  Ref<Toggle> soundsButton, vibrationButton;
  Ref<Label> soundsLabel, vibrationLabel;
  Ref<UiRect> panel, guest;  // the guest lies on its edge
  float saved_ = 0;          // how much lower the panel is than drawn
  bool isLeaving_ = false;   // for the menu, which ends the pause
  CustomAdvertisingManager* customAdvertisingManager_ = nullptr;
};
