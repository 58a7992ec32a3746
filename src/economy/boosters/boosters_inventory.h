/*
 * Gives the game one place to ask about boosters and to change them. A question about one kind
 * goes through Get to its Booster, a question about a group goes through TypesIn, which picks by
 * state, and prices come from the BoostersShop held here, which reads them from a JSON text when
 * it is built. What is done with a booster is announced through the static BoosterActionHappened,
 * so a listener needs no instance to subscribe.
 */
#pragma once
#include "core/singletons/singleton_component.h"
#include "economy/boosters/booster.h"
#include "economy/boosters/boosters_shop.h"

class RemoteConfigService;

struct BoostersInventoryConfig {
  std::vector<Booster::Settings> BoosterSettings;  // in the menu's order
  REFLECT(BoostersInventoryConfig, BoosterSettings)
};

// The only way to read or change boosters.
class BoostersInventory : public SingletonComponent<BoostersInventory> {
 public:
  using BoosterPrice = BoostersShop::BoosterPrice;
  REFLECT(BoostersInventory, (BoosterPriceConfigs, .remote = "BoosterPriceConfigs"),
          (BoostersLevel, .remote = "BoostersLevel"))
  // What happened, where, and for a purchase its price.
  static inline Event<BoosterType, BoosterAction, const std::string&, const BoosterPrice*> BoosterActionHappened;

  bool IsBoostersAvailable() const;
  bool IsLevelFlying() const { return levelState_ == LevelState::Flying; }
  std::optional<BoosterType> SelectedBoosterType;  // which one the popup is about

  std::vector<BoosterType> GetBoosterTypes() const;  // in the menu's order
  // A booster reports one state at a time, so a type found here is not among the free ones at that
  // moment. Both lists are built anew on each call and don't follow later changes.
  std::vector<BoosterType> GetActiveBoosterTypes() const { return TypesIn(BoosterState::Active); }
  std::vector<BoosterType> GetFreeBoostersTypes() const { return TypesIn(BoosterState::Free); }
  bool IsAnyBoosterFree() const { return !GetFreeBoostersTypes().empty(); }
  // True as soon as the locked ones are fewer than all: with 4 boosters, 4 locked gives false and
  // 3 locked gives true. With no boosters at all 0 < 0 is false too.
  bool IsAnyBoosterUnlocked() const { return TypesIn(BoosterState::Locked).size() < boosters_.size(); }
  std::optional<BoosterType> GetRandomUnlockedBooster() const;
  // Since the last return to the menu.
  const std::vector<BoosterType>& ActivatedBoosters() const { return activatedBoosters_; }

  BoosterState GetBoosterState(BoosterType type) const { return Get(type).State(); }
  int GetBoosterCount(BoosterType type) const { return Get(type).Count(); }
  int GetBoosterUsage(BoosterType type) const { return Get(type).Usage(); }
  Asset<Texture> GetBoosterIconSprite(BoosterType type) const { return Get(type).GetSettings().IconSprite; }
  Asset<Texture> GetBoosterLockedIconSprite(BoosterType type) const { return Get(type).GetSettings().LockedIconSprite; }
  std::string GetBoosterLocalizedName(BoosterType type) const { return Get(type).GetLocalizedName(); }
  std::string GetBoosterLocalizedDescription(BoosterType type) const { return Get(type).GetLocalizedDescription(); }
  std::string GetBoosterLocalizedRequirement(BoosterType type) const { return Get(type).GetLocalizedRequirement(); }
  // Reads through the optional without a check, so boostersShop_ must have been filled before
  // anyone asks for a price.
  const BoosterPrice& GetBoosterPrice(BoosterType type) const { return boostersShop_->GetBoosterPrice(type); }

  void AddBooster(BoosterType type) { Get(type).Add(); }
  void ActivateBooster(BoosterType type);
  void DeactivateBooster(BoosterType type);
  bool TryUseBooster(BoosterType type, bool isReportNeeded);
  void TakeFreeBooster(BoosterType type);  // the first of its kind
  bool TryBuyBooster(BoosterType type);    // false: too dear
  void LoseActiveBoosters();               // with the match
  void TrackBoosterUnlockProgress(BoosterType type, int value) { Get(type).TrackUnlockProgress(value); }
  void ReportBoosterAction(BoosterType type, BoosterAction action, const std::string& placement,
                           const BoosterPrice* price = nullptr) {
    BoosterActionHappened.Raise(type, action, placement, price);
  }

  void Construct(Services& services) override;

 protected:
  void RegisterInstance() override;

 private:
  // Const, yet it hands out a Booster that can be changed, because constness doesn't reach through
  // the unique_ptr. AddBooster and the const getters can therefore share it.
  Booster& Get(BoosterType type) const;
  std::vector<BoosterType> TypesIn(BoosterState state) const;

  std::string BoosterPriceConfigs;
  int BoostersLevel = 3;  // finished matches before there are any; below 0: there are none

  std::vector<std::unique_ptr<Booster>> boosters_;
  // Optional because a shop can't be built without the text of its prices, while the inventory
  // itself is created without it.
  std::optional<BoostersShop> boostersShop_;
  std::vector<BoosterType> activatedBoosters_;
  LevelState levelState_ = LevelState::None;
  RemoteConfigService* remoteConfigService_ = nullptr;
};
