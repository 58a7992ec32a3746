/*
 * Holds the player's bats, the remote prices that go before the bats' own, and his stored pick.
 * Initialize must run before the bats are asked for, as it fills the list and the prices. The
 * service and its notifications look the bats up in the same provider.
 */
#pragma once
#include <deque>

#include "economy/bats/bit_service_base.h"
#include "economy/bats/purchasable_bit_notification.h"

class RemoteConfigService;

// The player's collection of bats: he buys them and picks one for the bear.
class PurchasableBitService : public BitServiceBase<IPurchasableBitService> {
 public:
  // Both fields take raw JSON text, which Initialize turns into prices and bonuses.
  REFLECT(PurchasableBitService, (BatPriceConfigs, .remote = "BatPriceConfigs"),
          (BitInfosConfig, .remote = "BitInfosConfig"))
  PurchasableBitService(IBitProvider& provider, RemoteConfigService& remoteConfigService, CustomAdvertisingManager& ads,
                        const InGameAbTestData& adSettings);
  ~PurchasableBitService() override;
  Task<> Initialize() override;

  BitType CurrentBitType() const override;
  void SetCurrentBitType(BitType type) override;
  void ShowWindow(const std::string& reason) override;
  bool IsNeedShowBitNotification() const override { return notifications_.IsNeedShowBitNotification(); }
  BitPrice GetBitPrice(BitType type) const override;

  IBitNotification& PurchasableBitNotifications() override { return notifications_; }
  // Null if no bat waits to be shown or the provider lacks it.
  const BitInfo* CurrentShowingBitInfo() const override;
  const BitInfo* GetBitInfo(BitType type) const override { return provider_.FindBitInfo(type); }
  void SendAnalyticChangeBit(BitType type, const std::string& reason) override;
  void BoughtBitWithGems(BitType type, const std::function<void()>& successCallback) override;
  bool IsBoosterPercentVisible(BitBoosterType type) const override;
  bool IsBitAvailable(BitType type) const override;

 protected:
  void GoOnAfterResults() override;

 private:
  void ReadReceivedBits();
  void SaveReceivedBits() const;
  void ReadPrices();
  void ReceiveBit(const BitInfo& bit, const std::string& reason);

  std::string BatPriceConfigs, BitInfosConfig;
  RemoteConfigService& remoteConfigService_;
  PurchasableBitServiceNotification notifications_;
  std::vector<BitType> receivedBitTypes_;  // as they were got
  // Holds just the types with a valid remote price; the others fall back on OwnPrice.
  std::map<BitType, int> remotePrices_;
  std::deque<BitType> showingBitTypes_;
  // Read it through CurrentBitType, as it may name a bat that the provider lacks.
  Stored<BitType> currentBitType_{"current_bit_type"};
  std::vector<Subscription> subscriptions_;
};
