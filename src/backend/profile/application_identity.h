#pragma once
#include "core/util/operation_result.h"
#include "engine/time/task.h"

namespace ApplicationIdentity {
// The id under which outside services know this player. Asks the platform a few times, then takes the
// device's own.
Task<OperationResult<std::string>> RequestAsync();
}  // namespace ApplicationIdentity
