#include "economy/boosters/boosters_inventory.h"

template struct Registered<BoostersInventory>;
