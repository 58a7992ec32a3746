#pragma once
#include "engine/reflect/enum.h"

// What a bat is good for.
ENUM(BitBoosterType, None = 0, BitForce = 1, BitAmazingForce = 2, Velocity = 3, Rebound = 4, UnEaten = 5,
     AbilityRestore = 6, AbilityForce = 7, MoneyMagnet = 8, AmazingKick = 9)

// The current bat and its bonuses.
class IBitService {
 public:
  virtual ~IBitService() = default;
  virtual bool IsBoosterAvailable(BitBoosterType type) const = 0;
  virtual float GetBoosterMultiplier(BitBoosterType type) const = 0;  // 1 without that bonus
};
