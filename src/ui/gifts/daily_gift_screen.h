/*
 * Declares a calendar cell, which just draws what it is given, and the screen that decides what
 * each cell shows. The screen keeps today's cell, kind and amount from Show until the claim uses
 * them.
 */
#pragma once
#include "core/gui/gui_screen.h"
#include "core/gui/screen_events.h"
#include "economy/gifts/gift_manager.h"
#include "engine/ui/button.h"
#include "ui/screens/gui_screen_back_button.h"

// One day of the calendar.
class GUIDailyGiftCell : public Component {
 public:
  REFLECT(GUIDailyGiftCell, backgroundImage, iconImage, label, amountPanel, amountLabel, doneMark)
  void Initialize(const DailyGiftCellInfo& info, int dayNumber, int reward);
  // Lets the screen hang its sparkle and income effects on the icon.
  Node& IconTransform() const { return iconImage->GetNode(); }

 private:
  Ref<Image> backgroundImage, iconImage, amountPanel;
  Ref<Label> label, amountLabel;
  Ref<Node> doneMark;
};

// The calendar of daily gifts; today's is paid on the spot, or opens the roulette.
class DailyGiftScreen : public GUIScreen, public IGUIScreenBackButton, public DailyGiftScreenEvents {
 public:
  REFLECT(DailyGiftScreen, cellsParent, dailyGiftCellTemplate, mainRewardImage, mainRewardTopLabel, mainRewardLabel,
          claimButton, delayBeforeHide)
  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void ApplyBackAction() override;
  void OnEnable() override;

 private:
  void CreateCells();
  void ShowToday();
  void ClaimButton_OnClick();
  void Pay();
  // Static, so the delayed call after a claim can use it without the screen.
  static void Leave(GUIScreenType next, const char* reason);

  Ref<Node> cellsParent;
  Asset<Template> dailyGiftCellTemplate;
  Ref<Image> mainRewardImage;
  Ref<Label> mainRewardTopLabel, mainRewardLabel;
  Ref<Button> claimButton;
  // Seconds between the claim and the change of screen.
  float delayBeforeHide = 0.5f;

  // Set while the cells are built; the claim redraws it as past.
  Ref<GUIDailyGiftCell> currentDailyGiftCell_;
  DailyGiftCellType today_{};
  int currentReward_ = 0;  // as shown, whatever prices do meanwhile
  // Set by a claim or by going back, and blocks the other from then on.
  bool isClaimed_ = false;
};
