/*
 * Decides when the player is to be reminded of what he has earned. A sent reward opens the gate, a
 * later balance change may arm one pending prompt, and a withdrawal starts the reckoning afresh.
 * Whoever hears PromptPending asks CanShowNow, then calls MarkShown, which turns the pending
 * prompt into the last shown one. The stored values carry the history, while the pending prompt is
 * held in memory.
 */
#include "meta/rewards/zbd_cash_out_prompt_service.h"

#include <fmt/ranges.h>

#include "engine/log.h"

namespace {
constexpr auto kTag = "[ZbdCashOut]";
constexpr double kHour = 3600;

std::string Minute(const DateTime& time) {  // "2026-12-25 09:30"
  std::string text = time.ToText().substr(0, 16);
  std::ranges::replace(text, 'T', ' ');
  return text;
}
}  // namespace

void ZbdCashOutPromptService::Initialize() {
  // A second call must add nothing, or each withdrawal would be counted twice.
  if (!subscriptions_.empty()) return;
  subscriptions_.push_back(zbdService_.RewardSent.Subscribe([this] { isRewarded_ = true; }));
  subscriptions_.push_back(
      zbdService_.BalanceChanged.Subscribe([this](const ZbdBalanceSnapshot& snapshot) { BalanceChanged(snapshot); }));
  subscriptions_.push_back(zbdService_.Withdrawn.Subscribe([this] { Withdrawn(); }));
}

std::vector<int> ZbdCashOutPromptService::EligibleThresholds() const {
  // Until a withdrawal is recorded both tiers count, by default 2000 and 5000; afterwards only the
  // repeat tier does.
  std::vector<int> thresholds{settings_.RepeatCashOutCoinsOrDefault()};
  if (IsFirstCashOut()) thresholds.insert(thresholds.begin(), settings_.FirstCashOutCoinsOrDefault());
  return thresholds;
}
// A tier is crossed when it lies above the last prompted balance and not above the present one.
// With tiers 2000 and 5000 and nothing prompted yet, 5200 gives 5000, so a big jump prompts once;
// with 2100 already prompted, 4900 gives 0.
int ZbdCashOutPromptService::FindCrossedThreshold(int balance) const {
  int crossed = 0;
  for (const int threshold : EligibleThresholds())
    if (threshold > LastPromptedBalance && threshold <= balance) crossed = std::max(crossed, threshold);
  return crossed;
}

void ZbdCashOutPromptService::BalanceChanged(const ZbdBalanceSnapshot& snapshot) {
  // A pending prompt keeps its numbers until it is shown or a withdrawal drops it.
  if (!settings_.IsZbdEnabled || !isRewarded_ || pending_.IsValid) return;
  const auto [balance, limit, isAuthoritative] = snapshot;
  // The service's last known limit is 0 until a balance has been fetched, and that arms nothing.
  if (limit < 1 || balance < limit)
    return LogInfo("{} Not armed: balance {} has not reached the ZBD withdrawal limit {}.", kTag, balance, limit);
  const int threshold = FindCrossedThreshold(balance);
  if (threshold == 0)
    return LogInfo(
        "{} Not armed: balance {} crossed none of the eligible thresholds [{}] above the last prompted balance {}.",
        kTag, balance, fmt::join(EligibleThresholds(), ", "), LastPromptedBalance.Get());
  pending_ = {balance, threshold, IsFirstCashOut(), true};
  LogInfo("{} Armed: balance {} crossed {} (limit {}, segment {}).", kTag, balance, threshold, limit,
          IsFirstCashOut() ? "first" : "repeat");
  PromptPending.Raise();
}

bool ZbdCashOutPromptService::CanShowNow(std::string& blockReason) const {
  const double hours = SecondsOf(DateTime::Now() - LastShowTime.Get()) / kHour;
  const float cooldown = settings_.PromptCooldownHoursOrDefault();
  blockReason.clear();
  if (!pending_.IsValid)
    blockReason = fmt::format("no balance crossing is pending ({}).",
                              isRewarded_ ? "no eligible tier was crossed by the rewards earned so far"
                                          : "no ZBD reward has landed in this session yet");
  else if (!settings_.IsZbdEnabled)
    blockReason = "ZBD is disabled by remote config.";
  else if (hours >= 0 && hours < cooldown)  // the clock may have been put back
    blockReason = fmt::format("cooldown has not elapsed ({:.1f}h of {}h, last shown at {}).", hours, cooldown,
                              Minute(LastShowTime));
  return blockReason.empty();
}

// Needs a pending prompt: an empty one would store 0 as the last prompted balance and let old
// tiers be crossed again.
void ZbdCashOutPromptService::MarkShown() {
  lastShown_ = std::exchange(pending_, {});
  LastShowTime = DateTime::Now();
  LastPromptedBalance = lastShown_.BalanceCoins;
  CustomPrefs::Save();
}
void ZbdCashOutPromptService::Withdrawn() {
  CashOutCount += 1;
  // Back to 0, so that later earnings can cross the repeat tier again.
  LastPromptedBalance = 0;
  pending_ = {};
  CustomPrefs::Save();
  LogInfo("{} Withdrawal recorded, cash out count is now {}.", kTag, CashOutCount.Get());
}
