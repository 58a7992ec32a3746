#pragma once
#include "economy/bats/bit_info.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

ENUM(BitServiceType, Purchasable = 0, Upgradable = 1)

// The bat in the bear's hands and what it does for the flight.
class IBitService {
 public:
  virtual ~IBitService() = default;
  Event<> OnBitChanged;
  virtual const BitInfo& CurrentBitInfo() const = 0;
  virtual bool IsNewBitReceived() const = 0;  // and not yet shown by the bear
  virtual void SetNewBitReceived(bool isReceived) = 0;
  virtual void ShowWindow(const std::string& /*reason*/) {}         // where the player gets bats
  virtual bool IsNeedShowBitNotification() const { return false; }  // there is something new in it
  virtual bool IsBoosterAvailable(BitBoosterType type) const = 0;
  virtual float GetBoosterMultiplier(BitBoosterType type) const = 0;  // 1 without that bonus
};

// The catalogue of bats.
class IBitProvider {
 public:
  virtual ~IBitProvider() = default;
  virtual Task<> Initialize() = 0;
};

// Bats that are bought, or that follow each other as they are improved. One of the two serves a run.
class IPurchasableBitService : public IBitService {
 public:
  virtual Task<> Initialize() = 0;
  virtual bool AreBitPopupsNeeded() const { return false; }  // after the match: bats wait to be shown
};
class IUpgradableBitService : public IBitService {
 public:
  virtual Task<> Initialize() = 0;
};

class BitProvider : public IBitProvider {
 public:
  Task<> Initialize() override { co_return; }
};
template <class Contract>
class PlainBitService : public Contract {  // one bat without a bonus
 public:
  Task<> Initialize() override { co_return; }
  const BitInfo& CurrentBitInfo() const override { return bit_; }
  bool IsNewBitReceived() const override { return false; }
  void SetNewBitReceived(bool) override {}
  bool IsBoosterAvailable(BitBoosterType) const override { return false; }
  float GetBoosterMultiplier(BitBoosterType) const override { return 1; }

 private:
  BitInfo bit_{BitType::Bit, "", ""};
};
using PurchasableBitService = PlainBitService<IPurchasableBitService>;
using UpgradableBitService = PlainBitService<IUpgradableBitService>;
