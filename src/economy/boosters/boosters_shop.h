#pragma once
#include "economy/boosters/booster.h"

ENUM(CurrencyType, None = 0, Coins = 1, Gems = 2)

// What boosters cost, and the payment.
class BoostersShop {
 public:
  struct BoosterPrice {
    CurrencyType Currency = CurrencyType::None;
    int Value = 0;
    std::string ToText() const;  // with the currency's picture
  };
  // From [{"type": "Bomb", "currency": "Gems", "value": 8}, …]. A kind without exactly one sound price keeps
  // the usual one.
  explicit BoostersShop(const std::string& boosterPriceConfigsJson);

  const BoosterPrice& GetBoosterPrice(BoosterType type) const { return boosterPrices_.at(type); }
  bool TryBuyBooster(BoosterType type) const;

 private:
  std::map<BoosterType, BoosterPrice> boosterPrices_{{BoosterType::Bomb, {CurrencyType::Gems, 8}},
                                                     {BoosterType::Magnet, {CurrencyType::Coins, 100}},
                                                     {BoosterType::Shield, {CurrencyType::Coins, 400}},
                                                     {BoosterType::Spring, {CurrencyType::Coins, 300}}};
};
