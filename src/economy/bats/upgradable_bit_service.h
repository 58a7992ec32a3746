/*
 * Holds the track, the level on it and the bat in hand, which Initialize fills in that order. The
 * level is saved and the bat is not: it is found again from the level at each start. Remote config
 * can replace the steps and the bonuses under names apart from the collection's.
 */
#pragma once
#include "economy/bats/bit_service_base.h"

class RemoteConfigService;

// The track of bats that are improved one after the other.
class UpgradableBitService : public BitServiceBase<IUpgradableBitService> {
 public:
  REFLECT(UpgradableBitService, (BatPriceConfigs, .remote = "UpgradeBitPriceConfigs"),
          (BitInfosConfig, .remote = "UpgradeBitInfosConfig"))
  UpgradableBitService(IBitProvider& provider, RemoteConfigService& remoteConfigService, CustomAdvertisingManager& ads,
                       const InGameAbTestData& adSettings);
  ~UpgradableBitService() override;
  Task<> Initialize() override;

  BitType CurrentBitType() const override { return currentBitType_; }
  void SetCurrentBitType(BitType type) override;  // for this run: the level stays
  void ShowWindow(const std::string& reason) override;
  // Until the tutorial is finished this is true even with no upgrade in reach.
  bool IsNeedShowBitNotification() const override { return !isTutorialFinished_ || IsPossibleUpgrade(); }
  BitPrice GetBitPrice(BitType type) const override;

  int CurrentBitLevel() const override { return currentBitLevel_; }
  bool IsAvailableUpgrade() const override { return GetNextBitInfo() != nullptr; }
  bool IsPossibleUpgrade() const override;
  const BitInfo* GetNextBitInfo() const override;
  BitPrice GetNextBitPrice() const override;
  bool TryUpgradeBit() override;

  bool IsTutorialFinished() const override { return isTutorialFinished_; }
  void SetTutorialFinished(bool isFinished) override;
  void SetNotificationViewed() override;
  // Saves level 0, so the next start does not place the player by his collected bats.
  void ResetLevel() override { SetCurrentBitLevel(0); }
  void DeleteSave() override;

 private:
  struct Step {
    // None here, or a price of -1, marks what was missing or malformed; LayTrack throws such steps
    // out.
    BitType type = BitType::None;
    // None is allowed: PriceOf then takes the currency of the bat.
    BitUnlockType unlockType = BitUnlockType::None;
    int price = -1;
    REFLECT(Step, type, unlockType, (price, .min = 0))
  };
  void LayTrack();
  void PlacePlayer();
  BitPrice PriceOf(const Step& step) const;
  const Step* NextStep() const;
  void SetCurrentBitLevel(int level);
  void TakeBitOfLevel();

  std::string BatPriceConfigs, BitInfosConfig;
  RemoteConfigService& remoteConfigService_;
  std::vector<Step> track_;
  // Not negative, but it may lie past the end of the track.
  int currentBitLevel_ = 0;
  BitType currentBitType_ = BitType::None;
  bool isTutorialFinished_ = false;
};
