#pragma once
#include "engine/reflect/enum.h"

// Explained once each, when the penguin comes to the first of its kind.
ENUM(TutorialType, None = 0, Elk = 1, Mushroom = 2, KillerWhale = 3, Snowman = 4, Archer = 5, WalrusSeal = 6)
