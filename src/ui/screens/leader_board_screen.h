#pragma once
#include "engine/ui/button.h"
#include "ui/popups/gui_popup.h"
#include "ui/screens/gui_screen.h"

class IPurchasableBitService;

// Over the world while a board there shows the result: the button that leads on, usable once the board stands.
class LeaderBoardScreen : public GUIScreen {
 public:
  static inline Event<> OnTapButtonClicked;  // the player goes on; what follows is the bats' affair
  REFLECT(LeaderBoardScreen, tapShowingDelay, continueButton, maxMenuLayouterWaitTime)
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
  float maxMenuLayouterWaitTime = 3;  // the longest wait for a board
  IPurchasableBitService* purchasableBitService_ = nullptr;
  bool isShowed_ = false;  // a board has landed
};
