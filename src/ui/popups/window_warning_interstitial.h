#pragma once
#include "core/gui/gui_popup.h"

// Says that an ad comes next. The game waits until the player agrees.
class WindowWarningInterstitial : public GUIPopup {
 public:
  REFLECT(WindowWarningInterstitial, okButton)
  using GUIPopup::Show;
  void Show(const ShowRequest& request) override;
  void OnEnable() override;

 private:
  Ref<Button> okButton;
};
