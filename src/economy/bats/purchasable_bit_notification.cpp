/*
 * Finds the dearest bat that the balance covers and that costs more than the price last noted,
 * with one noted price per currency. A notification is due if either search finds one; saving
 * raises the noted prices, after which the same bats give kNothingNew. The gems result can also be
 * put aside for the list.
 */
#include "economy/bats/purchasable_bit_notification.h"

#include "economy/record/statistics_manager.h"

int PurchasableBitServiceNotification::FindMaxPrice(BitUnlockType currency, int BitInfo::*price, float balance,
                                                    int lastPrice) const {
  // Starting from lastPrice leaves an equal price without effect: with 100 noted, a balance of 350
  // and bats at 100, 300 and 500, this gives 300.
  int highest = lastPrice;
  for (const BitInfo& bit : provider_.BitInfos())
    if (bit.unlockType == currency && bit.*price >= highest && static_cast<int>(balance) >= bit.*price)
      highest = bit.*price;
  return highest == lastPrice ? kNothingNew : highest;
}
int PurchasableBitServiceNotification::FindMaxCoinsPriceWithoutNotification() const {
  return FindMaxPrice(BitUnlockType::Coins, &BitInfo::priceCoins, StatisticsManager::Instance()->Coins(),
                      lastCoinsPrice_);
}
int PurchasableBitServiceNotification::FindMaxGemsPriceWithoutNotification() const {
  return FindMaxPrice(BitUnlockType::Gems, &BitInfo::priceGems, StatisticsManager::Instance()->Gems(), lastGemsPrice_);
}

bool PurchasableBitServiceNotification::IsNeedShowBitNotification() const {
  return FindMaxCoinsPriceWithoutNotification() != kNothingNew || FindMaxGemsPriceWithoutNotification() != kNothingNew;
}
void PurchasableBitServiceNotification::SaveLastNotificationInfo() {
  // With nothing new the search gives -1, and max keeps the price noted before.
  lastCoinsPrice_ = std::max<int>(lastCoinsPrice_, FindMaxCoinsPriceWithoutNotification());
  lastGemsPrice_ = std::max<int>(lastGemsPrice_, FindMaxGemsPriceWithoutNotification());
}
void PurchasableBitServiceNotification::RefreshScrollGemsValue() {
  gemsPriceForScrollItems_ = FindMaxGemsPriceWithoutNotification();
}
