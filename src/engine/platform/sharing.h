#pragma once
#include <string>

#include "engine/time/task.h"

namespace Sharing {
// A letter for the player to send, opened in the mail program of his choice. False when he thought better
// of it, or when the desktop can't do that.
Task<bool> Email(std::string subject, std::string body);
}  // namespace Sharing
