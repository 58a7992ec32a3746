#pragma once
#include "debug/cheat_provider.h"

class CustomAdvertisingManager;
class ExchangeLotsData;
class ICheatsService;
class IUpgradableBitService;

// What testers may do to the game, while its scene is loaded.
class CheatsProvider : public ICheatProvider {
 public:
  explicit CheatsProvider(Services& services);
  std::vector<CheatMethod> OptionalCheats() override;

 private:
  std::vector<CheatMethod> Switches() const;

  ICheatsService& cheatsService_;
  CustomAdvertisingManager& customAdvertisingManager_;
  IUpgradableBitService& upgradableBitService_;
  ExchangeLotsData& exchangeLotsData_;
};
