#pragma once
#include "core/gui/gui_popup.h"
#include "core/gui/gui_screen.h"
#include "ui/exchange/pop_in.h"

// Introduces the merchant. Closing it leads to the lesson.
class ExchangePopup : public GUIPopup {
 public:
  REFLECT(ExchangePopup)
  void OnEnable() override;
};

// Tells in pictures, one after another, how trading works.
class ExchangeTutorialScreen : public GUIScreen {
 public:
  REFLECT(ExchangeTutorialScreen, _continueButton, appearance, _sequenceElements)
  void OnEnable() override;

 private:
  Task<> PlayShowAnimationsTask();
  Ref<Button> _continueButton;
  PopIn appearance;
  std::vector<Ref<Node>> _sequenceElements;
};
