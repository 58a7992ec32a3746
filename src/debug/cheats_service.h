#pragma once
#include "engine/reflect/enum.h"

ENUM(CheatType, None = 0, NoAds = 1, IsAlwaysIdealKick = 2, IsAlwaysFreeze = 3, Leaderboard = 4)

// Whether a gameplay cheat is on. In this program none ever is, whatever was enabled.
class ICheatsService {
 public:
  virtual ~ICheatsService() = default;
  virtual bool IsEnabled(CheatType type) const = 0;
};

class CheatsService : public ICheatsService {
 public:
  bool IsEnabled(CheatType) const override { return false; }
};
