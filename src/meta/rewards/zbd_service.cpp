/*
 * Keeps the game's view of the player's rewards account and sends rewards to it. Balances come
 * from the program through GetUserData or are reckoned after a successful reward, and both ways
 * end in BalanceChanged. Because requests overlap, a counter of reward moments tells whether a
 * fetched balance can still be believed. Initialize must run before user data can be fetched.
 */
#include "meta/rewards/zbd_service.h"

#include "engine/busy.h"
#include "engine/log.h"
#include "engine/time/waits.h"

namespace {
constexpr auto kTag = "[ZBD]";

ZBDUserStatus StatusOf(const std::string& text) {
  if (text == "linked") return ZBDUserStatus::Linked;
  // Unknown text counts as unlinked, so an unexpected status never opens the account.
  return text == "zbdlinked" ? ZBDUserStatus::ZbdLinked : ZBDUserStatus::Unlinked;
}
}  // namespace

Task<> ZbdService::Initialize(std::string userId, std::string appId) {
  if (!sdk_.HasService()) co_return;
  // Subscribed before the wait, so that a withdrawal is passed on even while the program is still
  // answering.
  withdrawals_ = sdk_.WithdrawalCompleted.Subscribe([this] {
    LogInfo("{} Withdrawal completed.", kTag);
    Withdrawn.Raise();
  });
  const ZbdAnswer answer = co_await sdk_.Initialize(userId, appId);
  if (answer.success) {
    LogInfo("{} success", kTag);
    Initialized.Raise();
  } else if (answer.maintenance) {
    LogInfo("{} ZBD is currently under maintenance. Please try again later.", kTag);
  } else {
    LogError("{} {}", kTag, Printable(answer.message));
  }
}

// ---- the account ----
Task<ZBDUserStatus> ZbdService::GetUserStatus() {
  // A timeout and an error both end as Unlinked, so GetUserData then returns nothing, even if it
  // has an older balance.
  const auto answer = co_await Within(RequestTimeoutSeconds, sdk_.GetUserStatus());
  if (!answer) {
    LogError("{} User status request timed out after {}s.", kTag, RequestTimeoutSeconds);
    co_return ZBDUserStatus::Unlinked;
  }
  if (!answer->success) {
    LogError("{} User status error: {}", kTag, Printable(answer->message));
    co_return ZBDUserStatus::Unlinked;
  }
  const ZBDUserStatus status = StatusOf(answer->status);
  if (status == ZBDUserStatus::ZbdLinked) LogInfo("{} User is ZBD linked", kTag);
  LogInfo("{} status string - {}, status enum - {}", kTag, Printable(answer->status), NameOf(status));
  co_return status;
}

Task<std::optional<ZbdUserData>> ZbdService::GetUserData() {
  if (!IsInitialized()) {
    LogWarning("{} ZBD is not initialized.", kTag);
    co_return std::nullopt;
  }
  if (co_await GetUserStatus() == ZBDUserStatus::Unlinked) {
    LogWarning("{} ZBD account is not linked.", kTag);
    co_return std::nullopt;
  }
  // Remembered just before the balance is asked for; a reward that begins or ends during the
  // request changes the counter, and the answer is dropped.
  const int rewards = rewardMoments_;
  const auto answer = co_await Within(RequestTimeoutSeconds, sdk_.GetBalance());
  if (!answer) {
    LogError("{} Get balance timed out after {}s.", kTag, RequestTimeoutSeconds);
    co_return std::nullopt;
  }
  if (rewards != rewardMoments_) co_return userData_;  // the answer may be from before the reward
  if (answer->success) {
    userData_ = ZbdUserData{answer->balance, answer->withdrawalLimit, answer->canWithdraw};
    LogInfo("{} balance - {}, limit: {}", kTag, userData_->Balance, userData_->WidthdrawalLimit);
    lastKnownBalance_ = userData_->Balance;
    lastKnownLimit_ = userData_->WidthdrawalLimit;
    PublishBalance(true);
  } else if (answer->maintenance) {
    LogInfo("{} Balance is temporarily unavailable. Please try again later.", kTag);
  } else {
    LogError("{} Get balance error: {}", kTag, Printable(answer->message));
  }
  co_return userData_;  // that of the last good answer
}
void ZbdService::PublishBalance(bool isAuthoritative) {
  BalanceChanged.Raise({lastKnownBalance_, lastKnownLimit_, isAuthoritative});
}

// ---- rewards ----
void ZbdService::SendReward() {
  // With a limit of 1000 and a balance of 400 this sends 600. At or above the limit the amount is
  // below 1 and Send does nothing.
  if (userData_) return SendReward(userData_->WidthdrawalLimit - userData_->Balance);
  LogWarning("{} Skip reward: user data has not been fetched yet.", kTag);
}

// Tops the reward up to the limit: 50 earned at balance 400 of 1000 sends 50 + 600 = 650. At 1050
// the gap is negative and only the 50 go out.
Task<> ZbdService::SendRewardAsync(int amount) {
  if (amount < 1) co_return;
  while (isRewarding_) co_await NextFrame();
  // The flag is taken right after the loop has seen it free and held to the end, so the next
  // caller reckons with the balance this reward leaves.
  const Busy busy(isRewarding_);
  LogInfo("{} Send reward async of {}", kTag, amount);
  const auto data = co_await GetUserData();
  if (!data) {
    LogWarning("{} Skip reward: user data is unavailable (not initialized or account unlinked).", kTag);
    co_return;
  }
  const int available = data->WidthdrawalLimit - data->Balance;
  LogInfo("{} Available to reward -  {}", kTag, available);
  LogInfo("{} Send reward {} bonus", kTag, available < 1 ? "without" : "with");
  co_await Send(amount + std::max(0, available));
}

// Sends one reward. The cached data is put away first and comes back, with the amount added, only
// after a clear success. After a timeout or a refusal it stays empty, and the next balance must
// come from GetUserData.
Task<> ZbdService::Send(int amount) {
  if (amount < 1) co_return;
  // A reward without a clear answer may be booked all the same: then only the service knows the balance.
  const auto before = std::exchange(userData_, std::nullopt);
  ++rewardMoments_;
  const auto answer = co_await Within(RequestTimeoutSeconds, sdk_.SendReward(amount));
  ++rewardMoments_;
  // A balance asked for and answered wholly while the reward was under way passes the counter
  // check in GetUserData, so it is thrown away here.
  userData_.reset();  // told meanwhile
  if (!answer) {
    LogError("{} Send reward timed out after {}s.", kTag, RequestTimeoutSeconds);
  } else if (answer->success) {
    LogInfo("{} success send reward in amount of {}", kTag, amount);
    // Goes before the balance, because the cash out prompt ignores balances until it has heard of
    // a reward.
    RewardSent.Raise();
    lastKnownBalance_ += amount;
    userData_ = before;
    if (userData_)
      userData_->Balance += amount;  // the way to the limit is paid once, also when nobody tells the balance
    PublishBalance(false);
  } else if (answer->maintenance) {
    LogInfo("{} Rewards are temporarily unavailable. Please try again later.", kTag);
  } else {
    LogError("{}send reward error {}", kTag, Printable(answer->message));
  }
}
