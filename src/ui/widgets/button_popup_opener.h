#pragma once
#include "core/gui/gui_popup.h"

// A button that opens a popup. It hides while there is no such popup.
class ButtonPopupOpener : public Component {
 public:
  REFLECT(ButtonPopupOpener, _guiPopupType)
  void OnCreate() override;

 private:
  GUIPopupType _guiPopupType = GUIPopupType::None;
};
