#pragma once
#include "core/gui/gui_screen.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

class CustomAdvertisingManager;
class IReviveService;

// The offer to go on after a flight, for a video or for gems. The way out comes a little later.
class ReviveScreen : public GUIScreen {
 public:
  REFLECT(ReviveScreen, _rewardReviveButton, _reviveButton, _noThanksButton, _priceText)
  using GUIScreen::Show;
  void Show(const ShowRequest& request) override;
  void Construct(Services& services) override;
  void OnEnable() override;

 private:
  void RewardReviveClicked();
  void ReviveClicked();
  void NoThanksClicked();
  void SetChoiceOpen(bool isOpen);  // only the first one counts, unless it comes to nothing
  static void ReturnToGame();

  Ref<Button> _rewardReviveButton, _reviveButton, _noThanksButton;
  Ref<Label> _priceText;
  CustomAdvertisingManager* advertisingManager_ = nullptr;
  IReviveService* reviveService_ = nullptr;
};
