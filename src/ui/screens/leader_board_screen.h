#pragma once
#include "core/gui/gui_popup.h"
#include "core/gui/gui_screen.h"
#include "core/gui/screen_events.h"
#include "engine/ui/button.h"

class IPurchasableBitService;

// Over the world while a board there shows the result: the button that leads on, usable once the board stands.
class LeaderBoardScreen : public GUIScreen, public LeaderBoardScreenEvents {
 public:
  REFLECT(LeaderBoardScreen, tapShowingDelay, continueButton, continueAnimation, maxMenuLayouterWaitTime)
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  Task<> CheckMenuLayouter();
  void OnCloseButtonClicked();
  void ShowFollowUp(GUIPopupType type, const std::string& reason);
  void OnPopupHidden(GUIPopupType type);
  void GoOn();
  static void HideThis();

  float tapShowingDelay = 0.5f;  // when bats are to be shown next
  Ref<Button> continueButton;
  Ref<Tweener> continueAnimation;     // it is away while a popup is open
  float maxMenuLayouterWaitTime = 3;  // the longest wait for a board
  IPurchasableBitService* purchasableBitService_ = nullptr;
  bool isShowed_ = false;  // a board has landed
};
