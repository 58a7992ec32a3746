#include "meta/missions/missions_manager.h"

template struct Registered<MissionsManager>;
