/*
 * Declares the flight's version of the money popup: it keeps the base's display and payment, and
 * replaces the amount, the clearing of the reward and both claim actions.
 */
#pragma once
#include "ui/popups/money_offline_popup.h"

// Pays the coins of a flight, by its distance.
class MoneyFlyingPopup : public MoneyOfflinePopup {
 public:
  REFLECT(MoneyFlyingPopup, distanceLabel)
  using MoneyOfflinePopup::Show;
  void Show(const ShowRequest& request) override;

 protected:
  int CalculateCoins() const override;
  void ForgetReward() const override;
  void ClaimXButton_OnClick() override;
  void ClaimButton_OnClick() override;

 private:
  // The common end of the plain claim, with or without an interstitial.
  void ClaimButtonAction();
  Ref<Label> distanceLabel;
};
