/*
 * Declares the reminder to cash out as an interface and its implementation on top of the rewards
 * service. Call Initialize once to listen; after PromptPending, CanShowNow gives the verdict or
 * the reason against, and MarkShown must follow the actual showing.
 */
#pragma once
#include "core/prefs/stored.h"
#include "meta/rewards/zbd_service.h"

struct ZbdCashOutPromptData {
  int BalanceCoins = 0, ThresholdCoins = 0;
  bool IsFirstCashOut = false;
  // False marks an empty prompt, as PendingPrompt returns when nothing is armed.
  bool IsValid = false;
};

// Tells when the player has earned enough bitcoin to be reminded of it.
class IZbdCashOutPromptService {
 public:
  virtual ~IZbdCashOutPromptService() = default;
  Event<> PromptPending;
  virtual ZbdCashOutPromptData PendingPrompt() const = 0;
  virtual ZbdCashOutPromptData LastShownPrompt() const = 0;
  virtual void Initialize() = 0;
  virtual bool CanShowNow(std::string& blockReason) const = 0;
  virtual void MarkShown() = 0;
};

class ZbdCashOutPromptService : public IZbdCashOutPromptService {
 public:
  ZbdCashOutPromptService(IZbdService& zbdService, ZbdSettings& settings)
      : zbdService_(zbdService), settings_(settings) {}
  ZbdCashOutPromptData PendingPrompt() const override { return pending_; }
  ZbdCashOutPromptData LastShownPrompt() const override { return lastShown_; }
  void Initialize() override;
  bool CanShowNow(std::string& blockReason) const override;
  void MarkShown() override;

  // The stored values are found by their keys, so renaming a key loses the record on the device.
  const Stored<int> CashOutCount{"zbd_prompt_cash_out_count"};
  const Stored<int> LastPromptedBalance{"zbd_prompt_last_prompted_balance"};
  const Stored<DateTime> LastShowTime{"zbd_prompt_last_show_time"};
  bool IsFirstCashOut() const { return CashOutCount < 1; }
  std::vector<int> EligibleThresholds() const;
  int FindCrossedThreshold(int balance) const;  // the largest; 0: none

 private:
  void BalanceChanged(const ZbdBalanceSnapshot& snapshot);
  void Withdrawn();

  IZbdService& zbdService_;
  // Held by reference and read at each decision, so changed settings count from the next balance
  // change or CanShowNow.
  const ZbdSettings& settings_;
  std::vector<Subscription> subscriptions_;
  bool isRewarded_ = false;  // in this run
  ZbdCashOutPromptData pending_, lastShown_;
};
