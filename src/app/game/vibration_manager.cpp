/*
 * Explicitly instantiates Registered for VibrationManager, whose methods are defined in its
 * header.
 */
#include "app/game/vibration_manager.h"

template struct Registered<VibrationManager>;
