#pragma once
#include "core/singletons/settings_singleton.h"

// Who fills the billboards of the world. Without an address the game's own posters hang there.
struct GadsmeSettings : SettingsSingleton<GadsmeSettings> {
  std::string serverAddress;                                // see GadsmeSdk
  std::map<std::string, std::vector<std::string>> posters;  // drawings by the name of their format
  REFLECT(GadsmeSettings, serverAddress, posters)
};
