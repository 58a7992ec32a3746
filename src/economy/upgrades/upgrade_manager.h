#pragma once
#include "core/singletons/singleton_component.h"
#include "engine/reflect/enum.h"

// Names are the keys under which levels are stored.
ENUM(UpgradeType, None = 0, BeatForce = 1, GroundCollision = 2, MaxVelocity = 8, Ability = 14, Generation = 101,
     VelocityIncreasing = 102, MaxVelocityDecreaseTime = 103, DraggingHeight = 104, DraggingVelocityFactor = 105)

class UpgradeInfo : public Component {
 public:
  REFLECT(UpgradeInfo)
  virtual float CurrentValue() { return 0; }
};

// Owns the upgrades and tells when one gains a level.
class UpgradeManager : public SingletonComponent<UpgradeManager> {
 public:
  static inline Event<UpgradeType> OnUpgradeLeveledUp;
  REFLECT(UpgradeManager)
  Ref<UpgradeInfo> GetUpgradeInfo(UpgradeType) const { return {}; }  // null when there is none of that kind
};
