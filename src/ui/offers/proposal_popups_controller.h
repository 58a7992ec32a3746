#pragma once
#include "core/gui/gui_popup.h"

// Chooses what to ask of the player after a match: to rate the game, or to invite a friend.
class ProposalPopupsController {
 public:
  ProposalPopupsController(std::vector<GUIPopupType> popupsPriority, float rateUsPopupCooldown)
      : popupsPriority_(std::move(popupsPriority)), rateUsPopupCooldown_(rateUsPopupCooldown) {}

  void ShowProposalPopup();
  GUIPopupType GetAvailableProposalPopupType();  // the first that is due; it counts as shown

 private:
  bool TryTakeRateUs() const;
  static bool TryTakeInvite();
  std::vector<GUIPopupType> popupsPriority_;
  float rateUsPopupCooldown_;  // hours
};
