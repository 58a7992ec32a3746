#pragma once
#include "engine/reflect/enum.h"

ENUM(LevelState, None = 0, MainMenu = 1, WaitingJump = 2, WaitingKick = 3, Flying = 4, Finish = 5, WhackAMole = 6,
     WaitingRevive = 7, Revived = 8)

// How a throw began.
ENUM(BitKickType, NONE = 0, MISS = 1, NORMAL = 2, AMAZING = 3)

// What shows the result: the league map, or the ranking.
ENUM(BoardType, Score = 0, Leaderboard = 1)
