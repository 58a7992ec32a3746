#pragma once
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "ui/screens/gui_screen.h"
#include "ui/screens/gui_screen_back_button.h"
#include "ui/screens/tutorial_sub_screen.h"
#include "ui/widgets/pointer_event_trigger.h"
#include "ui/widgets/progress_bar_color.h"

// The screen of a running match. Its whole surface is the button that jumps, bats and dashes; a bar tells
// how far the penguin has come on the way to the next league.
class GameScreen : public GUIScreen, public IGUIScreenBackButton {
 public:
  static inline Event<> OnMainButtonClicked, OnMainButtonReleased;

  // A mark on the bar, with its distance in words.
  struct DistancePointer {
    Ref<Label> distanceLabel;
    std::string textKey;
    Ref<Node> distanceObject;
    Ref<Slider> slider;
    REFLECT(DistancePointer, distanceLabel, textKey, distanceObject, slider)
    void Show(float distance, float goal);

   private:
    int shownDistance_ = -1;
  };
  REFLECT(GameScreen, mainButtonPointer, tutorial, distanceBar, distanceBarAnimation, currentDistancePointer,
          maxDistancePointer, progressBarEffectParentTransform)

  TutorialSubScreen* Tutorial() const { return tutorial.Get(); }
  void ShowDistanceBar(bool isShowNeeded);
  void ApplyBackAction() override;

  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void UpdateDistanceBarVisibility();
  Ref<PointerEventTrigger> mainButtonPointer;
  Ref<TutorialSubScreen> tutorial;
  Ref<ProgressBarColor> distanceBar;
  Ref<Tweener> distanceBarAnimation;  // brings the bar into view
  DistancePointer currentDistancePointer, maxDistancePointer;
  Ref<Node> progressBarEffectParentTransform;
  bool isGoalReached_ = false;
  bool isDistanceProgressBarVisible_ = false;
};
