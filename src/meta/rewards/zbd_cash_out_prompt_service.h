#pragma once
#include <string>

#include "engine/scene/event.h"

struct ZbdCashOutPromptData {
  int BalanceCoins = 0, ThresholdCoins = 0;
  bool IsFirstCashOut = false;
};

// Tells when the player has earned enough bitcoin to be reminded of it.
class IZbdCashOutPromptService {
 public:
  virtual ~IZbdCashOutPromptService() = default;
  Event<> PromptPending;
  virtual bool CanShowNow(std::string& blockReason) const = 0;
  virtual ZbdCashOutPromptData PendingPrompt() const = 0;
  virtual void MarkShown() = 0;
};
