#pragma once
#include <set>

#include "engine/reflect/enum.h"

ENUM(CheatType, None = 0, NoAds = 1, IsAlwaysIdealKick = 2, IsAlwaysFreeze = 3, Leaderboard = 4)

// Whether a gameplay cheat is on. In this program none ever is, whatever was enabled.
class ICheatsService {
 public:
  virtual ~ICheatsService() = default;
  virtual bool IsEnabled(CheatType type) const = 0;
  virtual void Enable(CheatType type) = 0;
  virtual void Disable(CheatType type) = 0;
};

class CheatsService : public ICheatsService {
 public:
  bool IsEnabled(CheatType) const override { return false; }
  void Enable(CheatType type) override { enabledCheats_.insert(type); }
  void Disable(CheatType type) override { enabledCheats_.erase(type); }

 private:
  std::set<CheatType> enabledCheats_;
};
