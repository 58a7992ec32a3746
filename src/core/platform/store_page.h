#pragma once
#include "core/singletons/settings_singleton.h"

// Where the game is to be had. While nobody knows, players are asked neither to rate it nor to invite friends.
struct StorePage : SettingsSingleton<StorePage> {
  std::string storePageLink;
  REFLECT(StorePage, storePageLink)
  static bool IsKnown() { return !Instance().storePageLink.empty(); }
};
