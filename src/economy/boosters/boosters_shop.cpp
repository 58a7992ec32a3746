/*
 * Decides what each kind of booster costs and takes the payment. The constructor starts from the
 * built-in prices and replaces those for which the outside list has one sound entry. TryBuyBooster
 * compares the price with the player's balance in StatisticsManager and only then draws on it;
 * handing over the booster is left to the caller.
 */
#include "economy/boosters/boosters_shop.h"

#include "core/util/common_utility.h"
#include "economy/bats/remote_list.h"
#include "economy/record/statistics_manager.h"

namespace {
struct BoosterPriceConfig {
  CurrencyType currency = CurrencyType::None;
  BoosterType type{};
  // An entry that leaves out its value or currency keeps these defaults, and IsSound then refuses
  // it.
  int value = 0;
  REFLECT(BoosterPriceConfig, currency, type, value)
  bool IsSound() const { return value >= 1 && (currency == CurrencyType::Coins || currency == CurrencyType::Gems); }
};
}  // namespace

BoostersShop::BoostersShop(const std::string& boosterPriceConfigsJson) {
  const auto configs = ReadRemoteList<BoosterPriceConfig>("BoosterPriceConfigs", boosterPriceConfigsJson);
  if (configs.empty()) return;
  for (auto& [type, price] : boosterPrices_) {
    const auto config = std::ranges::find(configs, type, &BoosterPriceConfig::type);
    // The count comes first: exactly one match means that config points at a real entry and may be
    // read.
    if (std::ranges::count(configs, type, &BoosterPriceConfig::type) == 1 && config->IsSound())
      price = {config->currency, config->value};
    else
      LogWarning("BoosterPriceConfigs has no single good price for {}: the usual one stays", NameOf(type));
  }
}

bool BoostersShop::TryBuyBooster(BoosterType type) const {
  const auto [currency, value] = GetBoosterPrice(type);
  const auto price = static_cast<float>(value);
  const auto record = StatisticsManager::Instance();
  const bool isGems = currency == CurrencyType::Gems;
  // Having exactly the price is enough: 8 gems pay for a price of 8 and leave 0. The check has to
  // stand here, because the Decrease methods don't compare the amount with the balance.
  if ((isGems ? record->Gems() : record->Coins()) < price) return false;
  if (isGems)
    record->DecreaseGems(price, "boosterType", "boosters");
  else
    record->DecreaseCoins(price, "boosterType", "boosters");
  return true;
}

std::string BoostersShop::BoosterPrice::ToText() const {
  return fmt::format("{} {}", Value, Currency == CurrencyType::Gems ? Texts::Gem : Texts::Coin);
}
