#include "economy/upgrades/upgrade_manager.h"

template struct Registered<UpgradeManager>;
