#pragma once

namespace Network {
// Whether the system knows a way out to the internet. Sends nothing, and is quick enough for every step.
bool IsReachable();
}  // namespace Network
