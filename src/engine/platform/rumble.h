#pragma once

// Shakes the player's game controller.
namespace Rumble {
bool IsAvailable();                        // a controller that can shake is plugged in
void Play(float strength, float seconds);  // strength 0 to 1
}  // namespace Rumble
