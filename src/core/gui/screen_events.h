#pragma once
#include "engine/scene/event.h"

// What screens and popups tell the layers below them. Each one inherits its own.
struct GameScreenEvents {
  static inline Event<> OnMainButtonClicked, OnMainButtonReleased;
};
struct LeaderBoardScreenEvents {
  static inline Event<> OnTapButtonClicked;  // the player goes on; what follows is the bats' affair
};
struct BitPopupEvents {
  static inline Event<> OnBitReceived;  // claimed
};
struct BitsChoosingPopupEvents {
  static inline Event<> OnNewBitSelected;  // a bat just bought is in use
};
struct BitsUpgradingPopupEvents {
  static inline Event<> OnNewBitSelected;  // the bat has been upgraded
};
struct DailyGiftScreenEvents {
  static inline Event<> OnGiftClaimed;
};
