#pragma once
#include "core/gui/gui_screen.h"
#include "core/gui/screen_events.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "ui/missions/mission_notification.h"
#include "ui/screens/gui_screen_back_button.h"
#include "ui/widgets/pointer_event_trigger.h"
#include "ui/widgets/progress_bar_color.h"

class FlyingCharacter;
enum class FlyingCharacterState;
struct ZivazadRemoteConfig;

// The screen of a running match. Its whole surface is the button that jumps, bats and dashes; a bar tells
// how far the penguin has come on the way to the next league.
class GameScreen : public GUIScreen, public IGUIScreenBackButton, public GameScreenEvents {
 public:
  // A mark on the bar, with its distance in words.
  struct DistancePointer {
    Ref<Label> distanceLabel;
    std::string textKey;
    Ref<Node> distanceObject;
    Ref<Slider> slider;
    REFLECT(DistancePointer, distanceLabel, textKey, distanceObject, slider)
    void Show(float distance, float goal);
    void Hop() const;  // the last word on a throw

   private:
    int shownDistance_ = -1;
  };
  REFLECT(GameScreen, mainButtonPointer, distanceBar, distanceBarAnimation, currentDistancePointer, maxDistancePointer,
          progressBarEffectParentTransform, missionNotification, _zivazadCompletePanel, _zivazadCompletePanelLabel,
          _zivazadCompletePanelTextKey, _zivazadVerseCompletePanelTextKey)

  void ApplyBackAction() override;
  void ShowZivazadCompletePanel(int distance);
  void Construct(Services& services) override;

  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void OnEnable() override;
  void Tick(float dt) override;

 private:
  void UpdateDistanceBarVisibility();
  void ShowDistanceBar(bool isShowNeeded);
  void FlyingCharacter_OnStateChanged(FlyingCharacter& character, FlyingCharacterState state);
  Ref<PointerEventTrigger> mainButtonPointer;
  Ref<ProgressBarColor> distanceBar;
  Ref<Tweener> distanceBarAnimation;  // brings the bar into view
  DistancePointer currentDistancePointer, maxDistancePointer;
  Ref<Node> progressBarEffectParentTransform;
  Ref<MissionNotification> missionNotification;
  Ref<Tweener> _zivazadCompletePanel;  // the partner's goal is reached
  Ref<Label> _zivazadCompletePanelLabel;
  std::string _zivazadCompletePanelTextKey, _zivazadVerseCompletePanelTextKey;
  const ZivazadRemoteConfig* zivazadRemoteConfig_ = nullptr;
  bool isGoalReached_ = false;
  bool isDistanceProgressBarVisible_ = false;
};
