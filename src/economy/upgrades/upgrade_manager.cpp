/*
 * Makes one live upgrade per type out of a list of templates and passes each level gained on to
 * its own listeners. Construct looks up the remote config service, which RegisterInstance uses
 * while it fills the map that GetUpgradeInfo reads. The averages, the sums and the random reward
 * walk the menu's list and go through that map. The flag for everything completed and the counts
 * of free upgrades live in CustomPrefs instead.
 */
#include "economy/upgrades/upgrade_manager.h"

#include "core/prefs/custom_prefs.h"
#include "core/util/collections.h"
#include "economy/record/game_prefs.h"
#include "engine/scene/services.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<UpgradeManager>;

void UpgradeManager::Construct(Services& services) { remoteConfigService_ = services.Find<RemoteConfigService>(); }
void UpgradeManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  for (const auto& info : upgradeInfos) {
    // The type is read from the template first, so a second template of the same type is skipped
    // before anything is instantiated.
    const auto type = info->Root().Get<UpgradeInfo>()->Type();
    if (upgrades_.contains(type)) continue;
    auto* upgrade = GetWorld().Instantiate(*info, GetNode()).Get<UpgradeInfo>();
    // Without the service nothing is bound, but ApplyRemoteConfigs still runs on the new upgrade.
    if (remoteConfigService_) remoteConfigService_->Bind(*upgrade);
    upgrade->ApplyRemoteConfigs();
    upgrades_[type] = upgrade;
  }
}
void UpgradeManager::OnEnable() { Listen(UpgradeInfo::OnUpgrade, &UpgradeManager::UpgradeInfo_OnUpgrade); }

void UpgradeManager::UpgradeInfo_OnUpgrade(UpgradeInfo& info, const std::string& reason, float price) {
  if (reason != "none") AnalyticUpgradeSend.Raise(info, reason, price);
  OnUpgradeLeveledUp.Raise(info.Type());
  const bool isFull = std::ranges::all_of(upgradeInfos, [](const Asset<Template>& made) {
    const auto& upgrade = *made->Root().Get<UpgradeInfo>();
    // The qualified call takes UpgradeInfo's own MaxLevel even where a derived class overrides it.
    return upgrade.Level() >= upgrade.UpgradeInfo::MaxLevel();  // automatic ones have one of their own, too
  });
  // Nothing here clears the flag again, and the second test spares a write once it is set.
  if (isFull && !IsAllUpgradesCompleted()) CustomPrefs::SetBool(GamePrefs::ALL_UPGRADES_COMPLETED, true);
}

UpgradeInfo* UpgradeManager::GetUpgradeInfo(UpgradeType type) const {
  const auto found = upgrades_.find(type);
  return found == upgrades_.end() ? nullptr : found->second.Get();
}

float UpgradeManager::AverageUpgradesPrice() const {
  float sum = 0;
  for (const auto type : menuUpgradesOrder) sum += GetUpgradeInfo(type)->CurrentPrice();
  return menuUpgradesOrder.empty() ? 0 : sum / static_cast<float>(menuUpgradesOrder.size());
}
float UpgradeManager::AverageUpgradesLevel() const {
  float sum = 0;
  for (const auto type : menuUpgradesOrder) sum += static_cast<float>(GetUpgradeInfo(type)->Level());
  return menuUpgradesOrder.empty() ? 0 : sum / static_cast<float>(menuUpgradesOrder.size());
}
int UpgradeManager::SummedUpgradesMaxLevels() const {
  int sum = 0;
  for (const auto type : menuUpgradesOrder)
    if (const auto* upgrade = GetUpgradeInfo(type)) sum += upgrade->MaxLevel();
  return sum;
}
float UpgradeManager::UpgradesCompletnessFactor() const {
  const int most = SummedUpgradesMaxLevels();
  // The average times the count gives back the sum of levels: levels 3 and 5 with a maximum of 10
  // each make 8 / 20 = 0.4.
  return most > 0 ? Clamp01(UpgradesLevel() / static_cast<float>(most)) : 0;
}

bool UpgradeManager::IsAllUpgradesCompleted() const { return CustomPrefs::GetBool(GamePrefs::ALL_UPGRADES_COMPLETED); }
UpgradeInfo* UpgradeManager::GetRandomUpgradeReward() const {
  std::vector<UpgradeInfo*> open;
  for (const auto type : menuUpgradesOrder)
    if (auto* upgrade = GetUpgradeInfo(type); upgrade && !upgrade->IsComplete()) open.push_back(upgrade);
  return RandomObject(open);
}

bool UpgradeManager::IsFreeUpgradeAvailable(UpgradeType type) const {
  return CustomPrefs::GetInt(GamePrefs::FREE_UPGRADE_PREFIX + NameOf(type)) > 0;
}
void UpgradeManager::ChangeFreeUpgrades(UpgradeType type, int delta) {
  // Only types on the menu can hold free upgrades; for others the stored count stays as it was.
  if (std::ranges::find(menuUpgradesOrder, type) == menuUpgradesOrder.end())
    return CustomDebug::LogError("Can't find free item with type: {}!", NameOf(type));
  const auto key = GamePrefs::FREE_UPGRADE_PREFIX + NameOf(type);
  CustomPrefs::SetInt(key, CustomPrefs::GetInt(key) + delta, true);
}
