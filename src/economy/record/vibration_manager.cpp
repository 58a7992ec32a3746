#include "economy/record/vibration_manager.h"

template struct Registered<VibrationManager>;
