#pragma once
#include "core/gui/gui_screen.h"
#include "core/types/level_types.h"
#include "ui/announcers/announcer_screen.h"

// "Tap to play" on the top bar: new players see it at once, others when they hesitate.
class TapHint : public Component {
 public:
  REFLECT(TapHint, miniHelpControl, fingerAnimation, announcerScreen, delayBeforeFingerAppear,
          matchesCountBeforeMiniHelpAppear, delayBeforeAnimationAppear)
  void EnableMiniHelp(bool isEnabled);
  static bool IsTrade(GUIScreenType type);  // the merchant has the window to himself
  void SwitchOff();                         // until the next level
  void OnEnable() override;

 private:
  void Level_OnLevelStateChanged(LevelState state);
  void ResetMiniHelp();

  Ref<GUIControl> miniHelpControl;
  Ref<Node> fingerAnimation;
  Ref<AnnouncerScreen> announcerScreen;  // it needs the place in the menu
  float delayBeforeFingerAppear = 0.5f;
  int matchesCountBeforeMiniHelpAppear = 3;
  float delayBeforeAnimationAppear = 1;
  LevelState state_ = LevelState::None;
};
