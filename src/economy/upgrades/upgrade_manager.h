#pragma once
#include "core/singletons/singleton_component.h"
#include "economy/upgrades/upgrade_info.h"
#include "engine/scene/template.h"

class RemoteConfigService;

// Holds one live upgrade of each kind and tells of every level gained.
class UpgradeManager : public SingletonComponent<UpgradeManager> {
 public:
  REFLECT(UpgradeManager, upgradeInfos, menuUpgradesOrder)
  static inline Event<UpgradeType> OnUpgradeLeveledUp;                               // automatic ones too
  static inline Event<UpgradeInfo&, const std::string&, float> AnalyticUpgradeSend;  // all others

  UpgradeInfo* GetUpgradeInfo(UpgradeType type) const;
  template <class T>
  T* Get(UpgradeType type) const {
    return dynamic_cast<T*>(GetUpgradeInfo(type));
  }
  const std::vector<UpgradeType>& MenuUpgradesOrder() const { return menuUpgradesOrder; }

  // Over what the menu sells; they scale the rewards.
  float AverageUpgradesPrice() const;
  float AverageUpgradesLevel() const;
  float UpgradesLevel() const { return AverageUpgradesLevel() * static_cast<float>(menuUpgradesOrder.size()); }
  int SummedUpgradesMaxLevels() const;
  float UpgradesCompletnessFactor() const;
  float OfflineEarningUpgradesPrice() const {
    return AverageUpgradesPrice() * static_cast<float>(menuUpgradesOrder.size());
  }

  bool IsAllUpgradesCompleted() const;          // once true, always true
  UpgradeInfo* GetRandomUpgradeReward() const;  // one that is not full yet; null when all are

  // Levels won and not yet taken.
  bool IsFreeUpgradeAvailable(UpgradeType type) const;
  void IncrementFreeUpgrade(UpgradeType type) { ChangeFreeUpgrades(type, 1); }
  void DecrementFreeUpgrade(UpgradeType type) { ChangeFreeUpgrades(type, -1); }

  void Construct(Services& services) override;
  void OnEnable() override;

 protected:
  void RegisterInstance() override;

 private:
  void UpgradeInfo_OnUpgrade(UpgradeInfo& info, const std::string& reason, float price);
  void ChangeFreeUpgrades(UpgradeType type, int delta);
  std::vector<Asset<Template>> upgradeInfos;   // automatic ones after those they depend on
  std::vector<UpgradeType> menuUpgradesOrder;  // sold in the menu, as it shows them
  std::map<UpgradeType, Ref<UpgradeInfo>> upgrades_;
  RemoteConfigService* remoteConfigService_ = nullptr;
};
