#pragma once
#include "core/gui/gui_control.h"

// What the game screen tells a new player: when to bat, and when to dash. For a moment after a hint came
// taps do nothing, so that nobody taps it away unseen.
class TutorialSubScreen : public Component {
 public:
  REFLECT(TutorialSubScreen, kickTutorialControl, abilityTutorialControl, touchBlocker, delayBeforeTutorialPass)
  void EnableKickTutorial(bool isEnabled) { EnableTutorialAnimation(*kickTutorialControl, isEnabled); }
  void EnableAbilityTutorial(bool isEnabled) { EnableTutorialAnimation(*abilityTutorialControl, isEnabled); }
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void HideAll();
  void EnableTutorialAnimation(GUIControl& control, bool isEnabled);
  Ref<GUIControl> kickTutorialControl, abilityTutorialControl;
  Ref<Node> touchBlocker;
  float delayBeforeTutorialPass = 0.3f;  // unscaled seconds
  float blockedTime_ = 0;
};
