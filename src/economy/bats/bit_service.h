#pragma once
#include "engine/reflect/enum.h"
#include "engine/time/task.h"

ENUM(BitServiceType, Purchasable = 0, Upgradable = 1)
ENUM(BitBoosterType, None = 0, BitForce = 1, BitAmazingForce = 2, Velocity = 3, Rebound = 4, UnEaten = 5,
     AbilityRestore = 6, AbilityForce = 7, MoneyMagnet = 8, AmazingKick = 9)

// The bat in the bear's hands and what it does for the flight.
class IBitService {
 public:
  virtual ~IBitService() = default;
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
  bool IsBoosterAvailable(BitBoosterType) const override { return false; }
  float GetBoosterMultiplier(BitBoosterType) const override { return 1; }
};
using PurchasableBitService = PlainBitService<IPurchasableBitService>;
using UpgradableBitService = PlainBitService<IUpgradableBitService>;
