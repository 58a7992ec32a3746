#include "gameplay/level/level.h"

template struct Registered<Level>;
