#pragma once

bool HasTouchScreen();  // else the player has a mouse, keys or a controller
