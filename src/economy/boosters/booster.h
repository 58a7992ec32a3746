#pragma once
#include "engine/reflect/enum.h"
#include "engine/scene/event.h"

ENUM(BoosterType, Bomb = 100, Magnet = 200, Shield = 300, Spring = 400)
ENUM(BoosterState, Locked = 0, Free = 1, Purchasable = 2, Available = 3, Active = 4)
ENUM(BoosterAction, Unlock = 0, Get = 1, Purchase = 2, Activate = 3, Use = 4, Deactivate = 5)

class Booster {
 public:
  static inline Event<BoosterType, BoosterState> StateChanged;
};
