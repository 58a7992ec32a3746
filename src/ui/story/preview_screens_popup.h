#pragma once
#include "core/gui/gui_popup.h"

// How to play, in a few pages. The story follows.
class PreviewScreensPopup : public GUIPopup {
 public:
  REFLECT(PreviewScreensPopup, _previewScreensList, _nextScreenButton, _navigationPoints, _selectedScreenPoint,
          _unSelectedScreenPoint)
  void OnEnable() override;
  void CloseButton_OnClick() override;

 private:
  void EnableNextScreen();
  std::vector<Ref<Node>> _previewScreensList;
  Ref<Button> _nextScreenButton;
  std::vector<Ref<Image>> _navigationPoints;  // one for each page
  Asset<Texture> _selectedScreenPoint, _unSelectedScreenPoint;
  std::size_t currentScreenIndex_ = 0;
};
