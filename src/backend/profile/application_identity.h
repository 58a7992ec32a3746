#pragma once
#include <string>

#include "engine/time/task.h"

struct OperationResult {
  bool IsSuccess = false;
  std::string Message, Result;
};

namespace ApplicationIdentity {
// The id under which outside services know this player. Asks the platform a few times, then takes the
// device's own.
Task<OperationResult> RequestAsync();
}  // namespace ApplicationIdentity
