#pragma once
#include "core/prefs/stored.h"
#include "economy/bats/bit_provider.h"

// Tells the player once of each dearer bat that he can pay for: on the menu's button, and in the list.
class IBitNotification {
 public:
  virtual ~IBitNotification() = default;
  virtual bool IsNeedShowBitNotification() const = 0;
  virtual void SaveLastNotificationInfo() = 0;  // the list has been opened
  virtual void RefreshScrollGemsValue() = 0;
  virtual void ClearLastScrollItemsNotification() = 0;
  virtual int GemsPriceForBitsScrollItemsNotification() const = 0;  // of the bat that is new in the list
};

class PurchasableBitServiceNotification : public IBitNotification {
 public:
  explicit PurchasableBitServiceNotification(const IBitProvider& provider) : provider_(provider) {}
  bool IsNeedShowBitNotification() const override;
  void SaveLastNotificationInfo() override;
  void RefreshScrollGemsValue() override;
  void ClearLastScrollItemsNotification() override { gemsPriceForScrollItems_ = 0; }
  int GemsPriceForBitsScrollItemsNotification() const override { return gemsPriceForScrollItems_; }

 private:
  static constexpr int kNothingNew = -1;
  int FindMaxCoinsPriceWithoutNotification() const;
  int FindMaxGemsPriceWithoutNotification() const;
  int FindMaxPrice(BitUnlockType currency, int BitInfo::*price, float balance, int lastPrice) const;

  const IBitProvider& provider_;
  Stored<int> lastCoinsPrice_{"last_coins_price_for_notification"}, lastGemsPrice_{"last_gems_price_for_notification"};
  Stored<int> gemsPriceForScrollItems_{"gems_price_for_scroll_items_notification"};
};
