/*
 * Trades coins for gems in deals that rest after use. Exchange takes the coins at once, notes the
 * gems in the stored lastPurchase_ and leaves their payout to a delayed task or an earlier call of
 * LandGems. Two lists of timers run side by side: one locks the deals, the other holds back the
 * videos that can unlock them. Init loads both and starts the loop that removes timers when they
 * are over and raises TimersChecked.
 */
#include "economy/exchange/exchange_lots_data.h"

#include "economy/record/statistics_manager.h"
#include "engine/time/waits.h"
#include "services/remote_config/remote_config_service.h"

namespace {
constexpr auto kLots = "ExchangeLotsDataKey", kRewardLots = "ExchangeRewardLotsDataKey";
constexpr auto kCategory = "exchange";
constexpr double kSecondsUntilGemsLand = 4.5;

bool IsOver(const LotTimer& lot) { return lot.timer <= DateTime::Now(); }
LotTimer StartTimer(int id, int seconds) { return {id, DateTime::Now() + std::chrono::seconds(seconds)}; }
}  // namespace

ExchangeLotsData::ExchangeLotsData(RemoteConfigService& remoteConfigService)
    : remoteConfigService_(remoteConfigService) {
  remoteConfigService_.Bind(*this);
}
// The service was given a reference to this object in the constructor, so the binding has to end
// with it.
ExchangeLotsData::~ExchangeLotsData() { remoteConfigService_.Unbind(this); }

void ExchangeLotsData::Init() {
  LoadData();
  // Init may be called again to reread the record; the check keeps a second loop from starting
  // beside the first.
  if (!checkingTimers_) checkingTimers_ = CheckTimersTask();
}
void ExchangeLotsData::LoadData() {
  lotsData_ = CustomPrefs::GetObjectValue<LotsContainer>(kLots);
  rewardLots_ = CustomPrefs::GetObjectValue<LotsRewardContainer>(kRewardLots);
}
void ExchangeLotsData::SaveData() const {
  CustomPrefs::SetObjectValue(kLots, lotsData_);
  CustomPrefs::SetObjectValue(kRewardLots, rewardLots_);
}

bool ExchangeLotsData::ExchangeSystemAvailable() const {
  return exchangeScreenActive && StatisticsManager::Instance()->MaxDistance > distanceForExchangeScreen;
}
std::vector<LotConfig> ExchangeLotsData::Lots() const {
  auto lots = exchangeLots.lotsList;
  std::erase_if(lots, [](const LotConfig& lot) { return !lot.isActive; });
  return lots;
}

// ---- time ----
Task<> ExchangeLotsData::CheckTimersTask() {
  for (;;) {
    EndTimers();
    TimersChecked.Raise();
    co_await Delay(1);
  }
}
// Started while the clock was ahead, a deal would rest until that date. It rests for its own time at most.
bool ExchangeLotsData::ShortenTimers(std::vector<LotTimer>& timers, int LotConfig::*seconds) const {
  bool isShortened = false;
  for (auto& timer : timers) {
    const auto lot = std::ranges::find(exchangeLots.lotsList, timer.id, &LotConfig::id);
    // A timer whose deal has left the catalogue has no length to compare with. It keeps its date
    // and goes when that is reached.
    if (lot == exchangeLots.lotsList.end()) continue;
    // The longest wait possible from now. With a refreshTime of 3600, a timer that ends in five
    // hours is set to end in one, while one with ten minutes left is not touched.
    const LotTimer latest = StartTimer(timer.id, (*lot).*seconds);
    if (timer.timer <= latest.timer) continue;
    timer = latest;
    isShortened = true;
  }
  return isShortened;
}
void ExchangeLotsData::EndTimers() {
  // Both lists are shortened before the results are combined. Called inside the condition below,
  // the second would be skipped whenever the first returned true.
  const bool isDealSooner = ShortenTimers(lotsData_.lotsList, &LotConfig::refreshTime);
  const bool isVideoSooner = ShortenTimers(rewardLots_.lotConfigRewardsList, &LotConfig::rewardRefreshTime);
  const auto isBack = std::erase_if(lotsData_.lotsList, IsOver) > 0;
  // The erase has to stay first in this condition: after a true operand the rest isn't evaluated,
  // and the video timers that are over would remain.
  if (std::erase_if(rewardLots_.lotConfigRewardsList, IsOver) > 0 || isBack || isDealSooner || isVideoSooner)
    SaveData();
  // Only a deal that is back sets the mark, not a video that has become available.
  if (isBack && !isScreenOpen) IsExchangeNotificationActive = true;
}
std::optional<TimeSpan> ExchangeLotsData::TimeLeft(int lotId) const {
  const auto found = std::ranges::find(lotsData_.lotsList, lotId, &LotTimer::id);
  // A timer can be over and still be in the list until the next check, so the time is compared
  // here as well.
  if (found == lotsData_.lotsList.end() || IsOver(*found)) return {};
  return found->timer - DateTime::Now();
}
bool ExchangeLotsData::RewardLotIsAvailable(int lotId) const {
  return std::ranges::find(rewardLots_.lotConfigRewardsList, lotId, &LotTimer::id) ==
         rewardLots_.lotConfigRewardsList.end();
}
void ExchangeLotsData::ResetLotTimer(const LotConfig& lot) {
  // Unlocks the deal at once by dropping its timer, then starts the wait until a video may do so
  // again. With a rewardRefreshTime of 0 there is no such wait.
  std::erase_if(lotsData_.lotsList, [&](const LotTimer& timer) { return timer.id == lot.id; });
  if (lot.rewardRefreshTime > 0) rewardLots_.lotConfigRewardsList.push_back(StartTimer(lot.id, lot.rewardRefreshTime));
  SaveData();
}

// ---- trade ----
bool ExchangeLotsData::Exchange(const LotConfig& lot) {
  const auto record = StatisticsManager::Instance();
  const auto price = static_cast<float>(lot.price);
  if (TimeLeft(lot.id) || price > record->Coins()) {
    LogInfo("[Exchange]: Failed!");
    return false;
  }
  const std::string item = fmt::format("lot_{}", lot.id);
  record->DecreaseCoins(price, item, kCategory);
  // Gems of an earlier exchange may still be on their way. They are paid out under their own item
  // before lastPurchase_ is overwritten, or they would be lost.
  LandGems(lastPurchaseItem_);
  lastPurchase_ = lot.gemsCount;
  lastPurchaseItem_ = item;
  addingGems_ = AddGemsTask(item);
  std::erase_if(lotsData_.lotsList, [&](const LotTimer& timer) { return timer.id == lot.id; });
  lotsData_.lotsList.push_back(StartTimer(lot.id, lot.refreshTime));
  SaveData();
  return true;
}
Task<> ExchangeLotsData::AddGemsTask(std::string itemId) {
  co_await UnscaledDelay(kSecondsUntilGemsLand);
  LandGems(itemId);
}
void ExchangeLotsData::LandGems(const std::string& itemId) {
  const int gems = lastPurchase_;
  if (gems <= 0) return;
  // Cleared before the gems are added, so that a second call finds 0 and pays nothing. This is
  // what lets the delayed task and an earlier caller both use this method.
  lastPurchase_ = 0;
  StatisticsManager::Instance()->AddGems(static_cast<float>(gems), itemId, kCategory);
}
