#pragma once
#include "core/prefs/stored.h"
#include "engine/scene/event.h"
#include "engine/time/task.h"

class RemoteConfigService;

// One deal of the trade: gems for coins.
struct LotConfig {
  bool isActive = false;
  int id = 0;
  int iconId = 0;
  int gemsCount = 0, price = 0;
  int refreshTime = 0;        // seconds it stays locked after an exchange
  int rewardRefreshTime = 0;  // and until a video can unlock it again
  REFLECT(LotConfig, isActive, id, iconId, (gemsCount, .min = 0), (price, .min = 0), refreshTime, rewardRefreshTime)
};
struct ExchangeLotsCatalogue {
  std::vector<LotConfig> lotsList;
  REFLECT(ExchangeLotsCatalogue, lotsList)
};

// When the time of a deal is up, on the player's own clock.
struct LotTimer {
  int id = 0;
  DateTime timer;
  REFLECT(LotTimer, id, timer)
};

// The trade of coins for gems: what is dealt, which deals rest, and the gems that are on their way to the player.
class ExchangeLotsData {
 public:
  REFLECT(ExchangeLotsData, (exchangeLots, .remote = "ExchangeLots"),
          (exchangeScreenActive, .remote = "ExchangeScreenActive"),
          (distanceForExchangeScreen, .remote = "DistanceForExchangeScreen"))
  explicit ExchangeLotsData(RemoteConfigService& remoteConfigService);
  ~ExchangeLotsData();
  Event<> TimersChecked;  // about once a second

  void Init();  // reads the record, each time anew, and lets the time run
  bool ExchangeSystemAvailable() const;
  std::vector<LotConfig> Lots() const;  // those that are dealt now

  bool Exchange(const LotConfig& lot);  // false when it rests, or costs more than there is
  std::optional<TimeSpan> TimeLeft(int lotId) const;
  bool RewardLotIsAvailable(int lotId) const;
  void ResetLotTimer(const LotConfig& lot);  // after a video

  // Gems arrive a while after their exchange, or as soon as something else needs them counted.
  void LandGems(const std::string& itemId = "gems");

  Stored<bool> IsExchangeScreenVisited{"FirstLaunchExchangeScreen"},
      IsExchangeNotificationActive{"IsExchangeNotificationActive"};
  bool isScreenOpen = false;  // the player sees for himself when a deal comes back

 private:
  struct LotsContainer {
    std::vector<LotTimer> lotsList;
    REFLECT(LotsContainer, lotsList)
  };
  struct LotsRewardContainer {
    std::vector<LotTimer> lotConfigRewardsList;
    REFLECT(LotsRewardContainer, lotConfigRewardsList)
  };
  void LoadData();
  void SaveData() const;
  Task<> CheckTimersTask();
  void EndTimers();
  bool ShortenTimers(std::vector<LotTimer>& timers, int LotConfig::*seconds) const;
  Task<> AddGemsTask(std::string itemId);

  RemoteConfigService& remoteConfigService_;
  ExchangeLotsCatalogue exchangeLots;
  bool exchangeScreenActive = false;
  float distanceForExchangeScreen = 0;  // the best flight must have been longer

  LotsContainer lotsData_;
  LotsRewardContainer rewardLots_;
  Stored<int> lastPurchase_{"LastExchangeScreenPurchase"};  // gems on their way
  std::string lastPurchaseItem_ = "gems";
  std::optional<Task<>> checkingTimers_, addingGems_;
};
