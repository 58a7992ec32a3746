#pragma once
#include "economy/bats/bit_info.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

ENUM(BitServiceType, Purchasable = 0, Upgradable = 1)

// The bat in the bear's hands and what it does for the flight.
class IBitService {
 public:
  virtual ~IBitService() = default;
  Event<const BitInfo&, const std::string&> OnBitChangeAnalytic;  // got or chosen, and how
  Event<> OnBitChanged;

  virtual BitType CurrentBitType() const = 0;
  virtual void SetCurrentBitType(BitType type) = 0;
  virtual const BitInfo& CurrentBitInfo() const = 0;
  virtual bool IsNewBitReceived() const = 0;  // and not yet shown by the bear
  virtual void SetNewBitReceived(bool isReceived) = 0;
  virtual void ShowWindow(const std::string& reason) = 0;  // where the player gets bats
  virtual bool IsNeedShowBitNotification() const = 0;      // there is something new in it
  virtual BitPrice GetBitPrice(BitType type) const = 0;

  virtual bool IsBoosterAvailable(BitBoosterType type) const = 0;
  virtual float GetBoosterMultiplier(BitBoosterType type) const = 0;  // 1 without that bonus
  virtual const std::vector<BitBoosterInfo>* GetBitBoosters(BitType type) const = 0;
  virtual std::string GetBoosterText(BitBoosterType type) const = 0;
};

class IBitNotification;

// Bats that are bought, and any owned one may be chosen.
class IPurchasableBitService : public IBitService {
 public:
  virtual Task<> Initialize() = 0;
  virtual IBitNotification& PurchasableBitNotifications() = 0;
  virtual const BitInfo* CurrentShowingBitInfo() const = 0;  // the next one to be shown to the player, or null
  bool AreBitPopupsNeeded() const { return CurrentShowingBitInfo() != nullptr; }
  virtual const BitInfo* GetBitInfo(BitType type) const = 0;
  virtual void SendAnalyticChangeBit(BitType type, const std::string& reason) = 0;
  // Nothing happens when there are too few gems.
  virtual void BoughtBitWithGems(BitType type, const std::function<void()>& successCallback) = 0;
  virtual bool IsBoosterPercentVisible(BitBoosterType type) const = 0;
  virtual bool IsBitAvailable(BitType type) const = 0;
};

// Bats that follow each other on a track: each upgrade puts the next one into the bear's hands.
class IUpgradableBitService : public IBitService {
 public:
  virtual Task<> Initialize() = 0;
  virtual int CurrentBitLevel() const = 0;            // from 0 up; the player is told one more
  virtual bool IsAvailableUpgrade() const = 0;        // there is a next bat
  virtual bool IsPossibleUpgrade() const = 0;         // and the player can pay for it
  virtual const BitInfo* GetNextBitInfo() const = 0;  // null at the end of the track
  virtual BitPrice GetNextBitPrice() const = 0;
  virtual bool TryUpgradeBit() = 0;
  virtual bool IsTutorialFinished() const = 0;
  virtual void SetTutorialFinished(bool isFinished) = 0;
  virtual void SetNotificationViewed() = 0;
  virtual void ResetLevel() = 0;
  virtual void DeleteSave() = 0;
};
