#pragma once
#include "engine/ui/selectable.h"

// Which sound a button or a link in a text asks for.
ENUM(UISoundType, None = 1, Button = 2, OkButton = 3, CancelButton = 4, ForwardButton = 5, BackButton = 6,
     MenuButton = 7, PlayButton = 8, PauseButton = 9, SkipButton = 10)

// Gives the button on its node another sound than the usual one.
class ButtonAudioReactor : public Component {
 public:
  static inline Event<UISoundType> ButtonClicked;
  REFLECT(ButtonAudioReactor, _soundType)
  void OnEnable() override;

 private:
  UISoundType _soundType = UISoundType::Button;
};
