#pragma once
#include "core/gui/gui_control.h"
#include "engine/ui/ui_rect.h"

// What the game screen tells a new player: when to bat, and when to dash. For a moment after a hint came
// taps do nothing, so that nobody taps it away unseen.
class TutorialSubScreen : public Component {
 public:
  REFLECT(TutorialSubScreen, kickTutorialControl, abilityTutorialControl, abilityText, touchBlocker,
          delayBeforeTutorialPass)
  void EnableKickTutorial(bool isEnabled) { EnableTutorialAnimation(*kickTutorialControl, isEnabled); }
  void EnableAbilityTutorial(bool isEnabled) { EnableTutorialAnimation(*abilityTutorialControl, isEnabled); }
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void HideAll();
  void EnableTutorialAnimation(GUIControl& control, bool isEnabled);
  void PlaceAbilityText();
  Ref<GUIControl> kickTutorialControl, abilityTutorialControl;
  Ref<UiRect> abilityText;
  Ref<Node> touchBlocker;
  float delayBeforeTutorialPass = 0.3f;  // unscaled seconds
  float blockedTime_ = 0;
  float abilityShift_ = 0;
};
